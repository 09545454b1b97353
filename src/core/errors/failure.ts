import { isTextKey, type TextKey } from '../texts/text_table'
import { networkCodeKeys, serverCodeKeys } from './code_keys'

/**
 * What use cases and repositories return instead of throwing. It names the text to show (`translate.explain(failure)`),
 * and its class says what the caller can do about it.
 */
export abstract class Failure {
  /** The class name as a literal, because the minifier shortens the real one. */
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

/** Something failed that is not the user’s fault, usually at the server. */
export class ServerFailure extends Failure {
  override readonly name = 'ServerFailure'

  constructor(
    messageKey: TextKey = 'errors.server',
    detail?: string,
    /** What was requested does not exist, or no longer. */
    readonly isMissing = false,
  ) {
    super(messageKey, detail)
  }
}

/** There was no answer, for example because of a lost connection, a timeout or a cancellation. */
export class NetworkFailure extends Failure {
  override readonly name: string = 'NetworkFailure'

  constructor(messageKey: TextKey = 'errors.network', detail?: string) {
    super(messageKey, detail)
  }

  static fromCode(code: string): NetworkFailure {
    return new NetworkFailure(networkCodeKeys.get(code))
  }
}

/** A change got no answer. It may have been carried out, so the user should check before trying again. */
export class UnansweredFailure extends NetworkFailure {
  override readonly name = 'UnansweredFailure'

  constructor() {
    super('errors.network.unanswered')
  }
}

/**
 * Returns `messageKey`, the page's own text for a failure. But for a change that may have been carried out, returns the
 * text of the failure itself, which says so.
 */
export const toldAs = (failure: Failure, messageKey: TextKey): TextKey =>
  failure instanceof UnansweredFailure ? failure.messageKey : messageKey

/**
 * For a change that got no answer, returns the text that asks the user to repeat it. Only for changes that users cannot
 * check, and that can safely be made twice.
 */
export const askToRepeat = (failure: Failure): Pick<Failure, 'messageKey'> =>
  failure instanceof UnansweredFailure ? { messageKey: 'errors.unanswered_repeat' } : failure

/** The request cannot succeed as it is, for example because the user’s input is invalid. */
export class ValidationFailure extends Failure {
  override readonly name = 'ValidationFailure'

  constructor(
    messageKey: TextKey = 'errors.validation',
    detail?: string,
    /**
     * An error code, usually that of the service, for callers that have to tell the cases apart. Null if there is none.
     */
    readonly code: string | null = null,
  ) {
    super(messageKey, detail)
  }

  /**
   * Finds the text for a service's error code. Codes that begin with one of the prefixes below can be keys of texts
   * themselves.
   */
  static fromCode(code: string): ValidationFailure {
    const isOwnKey = ['notifications.errors.', 'errors.', 'payment.'].some((family) =>
      code.startsWith(family),
    )
    const key = serverCodeKeys.get(code) ?? (isOwnKey && isTextKey(code) ? code : undefined)
    return new ValidationFailure(key, undefined, code)
  }
}

/** Returns the code of a `ValidationFailure`; null if it has none, and for all other failures. */
export const codeOf = (failure: Failure): string | null =>
  failure instanceof ValidationFailure ? failure.code : null

/** The account’s credentials were refused, or the user has left the account meanwhile. */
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

export class RateLimitFailure extends Failure {
  override readonly name = 'RateLimitFailure'

  constructor(messageKey: TextKey = 'errors.rate_limit', detail?: string) {
    super(messageKey, detail)
  }
}

/** Any error that is not recognised. */
export class UnknownFailure extends Failure {
  override readonly name = 'UnknownFailure'

  constructor(messageKey: TextKey = 'errors.unknown_error', detail?: string) {
    super(messageKey, detail)
  }
}

/**
 * Whether the same request may succeed later. An unknown failure counts, too: often, only the answer could not be read.
 */
export const mayPass = (failure: Failure): boolean =>
  failure instanceof ServerFailure
    ? !failure.isMissing
    : [NetworkFailure, RateLimitFailure, UnknownFailure].some((type) => failure instanceof type)

/** Local storage could not be read or written. */
export class StorageFailure extends Failure {
  override readonly name = 'StorageFailure'

  constructor(messageKey: TextKey = 'errors.storage', detail?: string) {
    super(messageKey, detail)
  }
}

export class FileTooLargeFailure extends Failure {
  override readonly name = 'FileTooLargeFailure'

  constructor(messageKey: TextKey = 'errors.file_too_large', detail?: string) {
    super(messageKey, detail)
  }
}

/** A key is missing or does not fit: for example, it cannot decrypt the data, or is not the registered one. */
export class CryptoKeyMismatchFailure extends Failure {
  override readonly name = 'CryptoKeyMismatchFailure'

  constructor(messageKey: TextKey = 'errors.crypto.key_mismatch', detail?: string) {
    super(messageKey, detail)
  }
}

/** Encrypted data or a key is damaged. */
export class CryptoCorruptedFailure extends Failure {
  override readonly name = 'CryptoCorruptedFailure'

  constructor(messageKey: TextKey = 'errors.crypto.corrupted', detail?: string) {
    super(messageKey, detail)
  }
}
