import { localDigits } from './local_digits'
import { normalizeNumericInput } from './numeric_input'

/** The text as a keyboard of the other language would have typed it: Persian digits become Latin ones, and the reverse. */
export function inOtherDigits(text: string): string {
  const latin = normalizeNumericInput(text)
  return latin === text ? localDigits(text, 'fa') : latin
}
