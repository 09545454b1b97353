/**
 * What a use case or repository answers in place of throwing. A failure says only which text to show;
 * its class says what the caller can do about it.
 */
export abstract class Failure {
  /** The literal class name: a minifier shortens the real one. */
  abstract readonly name: string

  constructor(readonly messageKey: string) {}

  equals(other: unknown): boolean {
    return other instanceof Failure && other.name === this.name && other.messageKey === this.messageKey
  }
}

export class ServerFailure extends Failure {
  override readonly name = 'ServerFailure'
  constructor(messageKey = 'errors.server') {
    super(messageKey)
  }
}
