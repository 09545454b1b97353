import type { EditingValue, InputFormatter } from './input_formatter'

const clean = (text: string) => text.toLowerCase().replace(/[^a-z0-9]/g, '')

/** Lets only a–z and 0–9 into a field. Capital letters become small ones. */
export class LowercaseAlphanumericFormatter implements InputFormatter {
  formatEditUpdate(_previous: EditingValue, next: EditingValue): EditingValue {
    return { text: clean(next.text), caret: clean(next.text.slice(0, next.caret)).length }
  }
}
