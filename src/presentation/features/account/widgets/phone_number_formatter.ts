import { normalizeNumericInput } from '@/core/formats/numeric_input'
import type { EditingValue, InputFormatter } from '@/presentation/shared/forms/input_formatter'

/** The digits of a typed text, 0 to 9 in every language. */
export const digitsOf = (text: string): string => normalizeNumericInput(text).replace(/\D/g, '')

/** Groups the digits of a national number while it is typed, and takes off what a pasted one has in front. */
export class PhoneNumberFormatter implements InputFormatter {
  private readonly isIranian: boolean

  constructor(dialCode: string) {
    this.isIranian = dialCode === '+98'
  }

  format(digits: string): string {
    return Array.from(digits, (digit, index) => (this.beginsGroup(index) ? ` ${digit}` : digit)).join('')
  }

  /** The caret stays where it is between the digits: a correction must not go on at the end of the number. */
  formatEditUpdate(_previous: EditingValue, next: EditingValue): EditingValue {
    const typed = digitsOf(next.text)
    const [prefix = ''] = (this.isIranian && /^(?:0098|98)?0?/.exec(typed)) || []
    const length = this.isIranian ? 10 : 15
    // Only a whole number tells whether it begins with what is dialled in front of it.
    const start = typed.length < prefix.length + length ? 0 : prefix.length
    const number = typed.slice(start, prefix.length + length)
    const digitsBeforeCaret = digitsOf(next.text.slice(0, next.caret)).length - start
    return {
      text: this.format(number),
      caret: this.format(number.slice(0, Math.max(0, digitsBeforeCaret))).length,
    }
  }

  private beginsGroup(index: number): boolean {
    return index > 0 && index % 3 === 0 && !(this.isIranian && index > 6)
  }
}
