import { networkCodeKeys, serverCodeKeys } from './code_keys'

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

  toString(): string {
    return `${this.name}: ${this.messageKey}`
  }
}

/** The server answered with an error that is not the user’s fault. */
export class ServerFailure extends Failure {
  override readonly name = 'ServerFailure'

  constructor(messageKey = 'errors.server') {
    super(messageKey)
  }
}

/** No answer: no connection, a time-out, a cancellation. */
export class NetworkFailure extends Failure {
  override readonly name = 'NetworkFailure'

  constructor(messageKey = 'errors.network') {
    super(messageKey)
  }

  static fromCode(code: string): NetworkFailure {
    return new NetworkFailure(networkCodeKeys.get(code))
  }
}

/** The request or the user’s input was refused as invalid. */
export class ValidationFailure extends Failure {
  override readonly name = 'ValidationFailure'

  constructor(messageKey = 'errors.validation') {
    super(messageKey)
  }

  /** The text key of a service's code; codes of these two families are keys themselves. */
  static fromCode(code: string): ValidationFailure {
    const isKey = code.startsWith('notifications.errors.') || code.startsWith('errors.')
    return new ValidationFailure(serverCodeKeys.get(code) ?? (isKey ? code : undefined))
  }
}

/** The account’s credentials were refused. */
export class AuthenticationFailure extends Failure {
  override readonly name = 'AuthenticationFailure'

  constructor(messageKey = 'errors.authentication') {
    super(messageKey)
  }
}

/** The account may not do this. */
export class ForbiddenFailure extends Failure {
  override readonly name = 'ForbiddenFailure'

  constructor(messageKey = 'errors.forbidden') {
    super(messageKey)
  }
}

/** Too many requests. */
export class RateLimitFailure extends Failure {
  override readonly name = 'RateLimitFailure'

  constructor(messageKey = 'errors.rate_limit') {
    super(messageKey)
  }
}

/** Anything not recognised. */
export class UnknownFailure extends Failure {
  override readonly name = 'UnknownFailure'

  constructor(messageKey = 'errors.unknown_error') {
    super(messageKey)
  }
}

/** Local storage could not be read or written. */
export class StorageFailure extends Failure {
  override readonly name = 'StorageFailure'

  constructor(messageKey = 'errors.storage') {
    super(messageKey)
  }
}

/** A file exceeds a size limit. */
export class FileTooLargeFailure extends Failure {
  override readonly name = 'FileTooLargeFailure'

  constructor(messageKey = 'errors.file_too_large') {
    super(messageKey)
  }
}

/** A key does not match its counterpart. */
export class CryptoKeyMismatchFailure extends Failure {
  override readonly name = 'CryptoKeyMismatchFailure'

  constructor(messageKey = 'errors.crypto.key_mismatch') {
    super(messageKey)
  }
}

/** Encrypted material is damaged. */
export class CryptoCorruptedFailure extends Failure {
  override readonly name = 'CryptoCorruptedFailure'

  constructor(messageKey = 'errors.crypto.corrupted') {
    super(messageKey)
  }
}
