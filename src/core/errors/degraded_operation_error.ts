/** A stage of bulk work that failed, `count` times with the same fault: reported once, not for every item. */
export class DegradedOperationError extends Error {
  override readonly name = 'DegradedOperationError'

  constructor(
    readonly operation: string,
    /** The class and the text of the underlying error. */
    readonly detail: string,
    readonly count = 1,
  ) {
    super(`DegradedOperationError(${operation})${count > 1 ? ` ×${count}` : ''}: ${detail}`)
  }

  override toString(): string {
    return this.message
  }
}
