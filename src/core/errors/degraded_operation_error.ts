/** A problem that has occurred `count` times in one operation. It is reported once, not for every item. */
export class DegradedOperationError extends Error {
  override readonly name = 'DegradedOperationError'

  constructor(
    readonly operation: string,
    /** The name and the message of the underlying error, or a description. */
    readonly detail: string,
    readonly count = 1,
  ) {
    super(`DegradedOperationError(${operation})${count > 1 ? ` ×${count}` : ''}: ${detail}`)
  }

  override toString(): string {
    return this.message
  }
}
