/**
 * What the HTTP client throws, one for each failed request. `code` comes from the service or names the kind of
 * fault; `message` is for error reports.
 */
export abstract class ServerException extends Error {
  /** The literal class name: a minifier shortens the real one, and reports are told apart by it. */
  abstract override readonly name: string

  constructor(
    readonly code: string,
    details = '',
  ) {
    super([code, details].filter(Boolean).join(' — '))
  }
}

/** The service refused the request or the user's input as invalid. */
export class ValidationException extends ServerException {
  override readonly name = 'ValidationException'
}

/** Something stands in the way: perhaps that which an earlier attempt has made. */
export class ConflictException extends ValidationException {}

/** Of a conflict in which the service names no reason; the first one is ours, for an answer without a code. */
const unexplained = ['errors.validation', 'errors.conflict']

/** Whether the service has looked at a change and said no: then there is nothing of it, nor of an earlier attempt. */
export const isRefusal = (error: unknown): boolean =>
  error instanceof ValidationException &&
  !(error instanceof ConflictException && unexplained.includes(error.code))

/** The service refused the account's credentials, also after they were refreshed. */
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

/** No answer came: no connection, a time-out, a cancellation. */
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

/** Every other answer that is an error. */
export class UnknownServerException extends ServerException {
  override readonly name = 'UnknownServerException'
  readonly statusCode: number | null

  constructor(
    code: string,
    answer: {
      statusCode: number | null
      /** Method and path. */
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
