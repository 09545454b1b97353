import { localDigits } from '@/core/formats/local_digits'
import { normalizeNumericInput } from '@/core/formats/numeric_input'
import type { Language } from '@/core/texts/language'
import type { EditingValue, InputFormatter } from './input_formatter'

/**
 * Lets only the characters of a number into a field, from any keyboard, and shows digits in the way of the language.
 */
export class NumberFormatter implements InputFormatter {
  constructor(
    private readonly language: Language,
    private readonly options: { isWhole?: boolean; maxLength?: number } = {},
  ) {}

  format(text: string): string {
    const { isWhole = false, maxLength } = this.options
    // Some keyboards have a slash or a comma as decimal point. Commas stay: they can also separate thousands.
    const number = normalizeNumericInput(text).replaceAll('/', '.').replaceAll('،', ',')
    const allowed = number.replace(isWhole ? /[^0-9]/g : /[^0-9.,]/g, '').slice(0, maxLength)
    const isPersian = this.language === 'fa'
    return localDigits(isPersian ? allowed.replaceAll('.', '٫').replaceAll(',', '،') : allowed, this.language)
  }

  formatEditUpdate(_previous: EditingValue, next: EditingValue): EditingValue {
    return { text: this.format(next.text), caret: this.format(next.text.slice(0, next.caret)).length }
  }
}
