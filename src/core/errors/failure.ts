import { isTextKey, type TextKey } from '../texts/text_table'
import { networkCodeKeys, serverCodeKeys } from './code_keys'

/**
 * What a use case or repository answers in place of throwing: which text to show (`translate.explain(failure)`).
 * Its class says what the caller can do about it.
 */
export abstract class Failure {
  /** The literal class name: a minifier shortens the real one. */
  abstract readonly name: string

  constructor(
    readonly messageKey: TextKey,
    /** What happened, for developers: it reaches logs and reports, never the screen. No secrets. */
    readonly detail?: string,
  ) {}

  equals(other: unknown): boolean {
    return other instanceof Failure && other.name === this.name && other.messageKey === this.messageKey
  }

  toString(): string {
    return `${this.name}: ${this.detail ?? this.messageKey}`
  }
}

/** The server answered with an error that is not the user’s fault. */
export class ServerFailure extends Failure {
  override readonly name = 'ServerFailure'

  constructor(messageKey: TextKey = 'errors.server', detail?: string) {
    super(messageKey, detail)
  }
}

/** No answer: no connection, a time-out, a cancellation. */
export class NetworkFailure extends Failure {
  override readonly name: string = 'NetworkFailure'

  constructor(messageKey: TextKey = 'errors.network', detail?: string) {
    super(messageKey, detail)
  }

  static fromCode(code: string): NetworkFailure {
    return new NetworkFailure(networkCodeKeys.get(code))
  }
}

/** No answer to a change: it may have been carried out, so its user looks before trying again. */
export class UnansweredFailure extends NetworkFailure {
  override readonly name = 'UnansweredFailure'

  constructor() {
    super('errors.network.unanswered')
  }
}

/** A page's own words for a failure; a change that may have been carried out has words of its own. */
export const toldAs = (failure: Failure, messageKey: TextKey): TextKey =>
  failure instanceof UnansweredFailure ? failure.messageKey : messageKey

/** What to say where nobody can look whether it was done, and the same once more does no harm. */
export const askToRepeat = (failure: Failure): Pick<Failure, 'messageKey'> =>
  failure instanceof UnansweredFailure ? { messageKey: 'errors.unanswered_repeat' } : failure

/** The request or the user’s input was refused as invalid. */
export class ValidationFailure extends Failure {
  override readonly name = 'ValidationFailure'

  constructor(
    messageKey: TextKey = 'errors.validation',
    detail?: string,
    /** The service's own, for callers to whom it makes a difference. */
    readonly code: string | null = null,
  ) {
    super(messageKey, detail)
  }

  /** The text key of a service's code; codes of these families are keys themselves. */
  static fromCode(code: string): ValidationFailure {
    const isOwnKey = ['notifications.errors.', 'errors.', 'payment.'].some((family) =>
      code.startsWith(family),
    )
    const key = serverCodeKeys.get(code) ?? (isOwnKey && isTextKey(code) ? code : undefined)
    return new ValidationFailure(key, undefined, code)
  }
}

/** The service's own code, if it has refused with one. */
export const codeOf = (failure: Failure): string | null =>
  failure instanceof ValidationFailure ? failure.code : null

/** The account’s credentials were refused. */
export class AuthenticationFailure extends Failure {
  override readonly name = 'AuthenticationFailure'

  constructor(messageKey: TextKey = 'errors.authentication', detail?: string) {
    super(messageKey, detail)
  }
}

/** The account may not do this. */
export class ForbiddenFailure extends Failure {
  override readonly name = 'ForbiddenFailure'

  constructor(messageKey: TextKey = 'errors.forbidden', detail?: string) {
    super(messageKey, detail)
  }
}

/** Too many requests. */
export class RateLimitFailure extends Failure {
  override readonly name = 'RateLimitFailure'

  constructor(messageKey: TextKey = 'errors.rate_limit', detail?: string) {
    super(messageKey, detail)
  }
}

/** Anything not recognised. */
export class UnknownFailure extends Failure {
  override readonly name = 'UnknownFailure'

  constructor(messageKey: TextKey = 'errors.unknown_error', detail?: string) {
    super(messageKey, detail)
  }
}

/** Local storage could not be read or written. */
export class StorageFailure extends Failure {
  override readonly name = 'StorageFailure'

  constructor(messageKey: TextKey = 'errors.storage', detail?: string) {
    super(messageKey, detail)
  }
}

/** A file exceeds a size limit. */
export class FileTooLargeFailure extends Failure {
  override readonly name = 'FileTooLargeFailure'

  constructor(messageKey: TextKey = 'errors.file_too_large', detail?: string) {
    super(messageKey, detail)
  }
}

/** A key does not match its counterpart. */
export class CryptoKeyMismatchFailure extends Failure {
  override readonly name = 'CryptoKeyMismatchFailure'

  constructor(messageKey: TextKey = 'errors.crypto.key_mismatch', detail?: string) {
    super(messageKey, detail)
  }
}

/** Encrypted material is damaged. */
export class CryptoCorruptedFailure extends Failure {
  override readonly name = 'CryptoCorruptedFailure'

  constructor(messageKey: TextKey = 'errors.crypto.corrupted', detail?: string) {
    super(messageKey, detail)
  }
}
