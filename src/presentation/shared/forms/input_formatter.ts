/** The text of a field, and the position of its caret. */
export interface EditingValue {
  text: string
  caret: number
}

/** Rewrites each edit of a text field. To refuse an edit, return `previous`. */
export interface InputFormatter {
  formatEditUpdate(previous: EditingValue, next: EditingValue): EditingValue
}
