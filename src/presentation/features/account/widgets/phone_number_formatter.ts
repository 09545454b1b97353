import { normalizeNumericInput } from '@/core/formats/numeric_input'
import type { EditingValue, InputFormatter } from '@/presentation/shared/forms/input_formatter'

/** The digits of a typed text, 0 to 9 in every language. */
export const digitsOf = (text: string): string => normalizeNumericInput(text).replace(/\D/g, '')

/**
 * Groups the digits of a national number while it is typed, and removes a dial code or a zero in front of an Iranian
 * one.
 */
export class PhoneNumberFormatter implements InputFormatter {
  private readonly isIranian: boolean

  constructor(dialCode: string) {
    this.isIranian = dialCode === '+98'
  }

  format(digits: string): string {
    return Array.from(digits, (digit, index) => (this.beginsGroup(index) ? ` ${digit}` : digit)).join('')
  }

  /** Keeps the caret between the same digits: when users correct a digit, it must not jump to the end. */
  formatEditUpdate(_previous: EditingValue, next: EditingValue): EditingValue {
    const typed = digitsOf(next.text)
    const [prefix = ''] = (this.isIranian && /^(?:0098|98)?0?/.exec(typed)) || []
    const length = this.isIranian ? 10 : 15
    // Only a complete number shows whether it has a prefix: an incomplete one may just begin with the same digits.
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
