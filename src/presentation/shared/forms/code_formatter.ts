import { normalizeNumericInput } from '@/core/formats/numeric_input'
import type { EditingValue, InputFormatter } from './input_formatter'

const digitsOf = (text: string) => normalizeNumericInput(text).replace(/[^0-9]/g, '')

/** Keeps only the digits of a one-time code. */
export class CodeFormatter implements InputFormatter {
  constructor(private readonly length: number) {}

  formatEditUpdate(previous: EditingValue, next: EditingValue): EditingValue {
    const text = digitsOf(next.text)
    const caret = digitsOf(next.text.slice(0, next.caret)).length
    const added = text.length - previous.text.length
    // A whole code that is inserted at once replaces the old digits. It counts as whole even if the text has grown by
    // one digit less, because the insertion may have replaced a selected digit.
    const start =
      text.length > this.length && added >= this.length - 1 ? caret - Math.max(added, this.length) : 0
    return {
      text: text.slice(start, start + this.length),
      caret: Math.min(caret - start, this.length),
    }
  }
}
