/**
 * The HTTP client throws one of these exceptions for a failed request. `code` comes from the service or names the kind
 * of error; `message` is for error reports.
 */
export abstract class ServerException extends Error {
  /** The class name as a literal, because the minifier shortens the real one, and reports are grouped by it. */
  abstract override readonly name: string

  constructor(
    readonly code: string,
    details = '',
  ) {
    super([code, details].filter(Boolean).join(' — '))
  }
}

/**
 * The request cannot succeed as it is: the service has refused the user's input as invalid, for example, or a file is
 * gone.
 */
export class ValidationException extends ServerException {
  override readonly name = 'ValidationException'
}

/** The change conflicts with existing data, which an earlier attempt with a lost answer may have created. */
export class ConflictException extends ValidationException {}

/**
 * Codes of conflicts without a stated reason. The first one replaces a missing code, the second one comes from
 * services.
 */
const unexplained = ['errors.validation', 'errors.conflict']

/**
 * Whether the service has definitely refused a change, so that neither this attempt nor an earlier one was carried out.
 */
export const isRefusal = (error: unknown): boolean =>
  error instanceof ValidationException &&
  !(error instanceof ConflictException && unexplained.includes(error.code))

/** The service refused the credentials. Refreshing them did not help, or was not possible. */
export class AuthenticationException extends ServerException {
  override readonly name = 'AuthenticationException'

  constructor() {
    super('authentication_error')
  }
}

export class ForbiddenException extends ServerException {
  override readonly name = 'ForbiddenException'

  constructor() {
    super('forbidden')
  }
}

export class RateLimitException extends ServerException {
  override readonly name = 'RateLimitException'

  constructor() {
    super('rate_limit_exceeded')
  }
}

/** There was no answer, for example because of a lost connection, a timeout or a cancellation. */
export class NetworkException extends ServerException {
  override readonly name: string = 'NetworkException'
}

/** A change was sent, and nobody knows whether it was carried out. */
export class UnansweredException extends NetworkException {
  override readonly name = 'UnansweredException'

  constructor() {
    super('unanswered')
  }
}

/** Any other error that a service answers with. */
export class UnknownServerException extends ServerException {
  override readonly name = 'UnknownServerException'
  readonly statusCode: number | null

  constructor(
    code: string,
    answer: {
      statusCode: number | null
      /** The method and the path. */
      request: string
      serverMessage: string | null
    },
  ) {
    const status = answer.statusCode === null ? '' : `HTTP ${answer.statusCode}`
    const request = [status, answer.request].filter(Boolean).join(' ')
    super(code, [request, answer.serverMessage].filter(Boolean).join(' — '))
    this.statusCode = answer.statusCode
  }
}
