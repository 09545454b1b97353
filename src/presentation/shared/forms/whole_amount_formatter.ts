import { normalizeGroupedWholeAmount, normalizeNumericInput } from '@/core/formats/numeric_input'
import type { Language } from '@/core/texts/language'
import type { EditingValue, InputFormatter } from './input_formatter'

const isDigit = (character: string) => /^[0-9]$/.test(normalizeNumericInput(character))

/** Groups the digits of an amount while it is typed, in the way of the language. */
export class WholeAmountFormatter implements InputFormatter {
  private readonly numberFormat: Intl.NumberFormat

  constructor(
    language: Language,
    private readonly maxDigits: number,
  ) {
    this.numberFormat = new Intl.NumberFormat(language)
  }

  format(amount: number | bigint): string {
    return this.numberFormat.format(amount)
  }

  formatEditUpdate(previous: EditingValue, next: EditingValue): EditingValue {
    const digits = normalizeGroupedWholeAmount(next.text)
    if (digits === null || digits.length > this.maxDigits) return previous
    if (digits === '') return { text: '', caret: 0 }
    const text = this.format(BigInt(digits))
    const digitsAfterCaret = [...next.text.slice(next.caret)].filter(isDigit).length
    return { text, caret: caretBefore(text, digitsAfterCaret) }
  }
}

/** Returns the caret position with `digitsAfter` digits to its right; before a separator, never right after one. */
function caretBefore(text: string, digitsAfter: number): number {
  let caret = text.length
  for (let left = digitsAfter; left > 0 && caret > 0; caret--) {
    if (isDigit(text.charAt(caret - 1))) left--
  }
  return caret > 0 && caret < text.length && !isDigit(text.charAt(caret - 1)) ? caret - 1 : caret
}
