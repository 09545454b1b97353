/** What a text field holds, and where its caret stands. */
export interface EditingValue {
  text: string
  caret: number
}

/** Rewrites each edit of a text field. To refuse an edit, answer `previous`. */
export interface InputFormatter {
  formatEditUpdate(previous: EditingValue, next: EditingValue): EditingValue
}
