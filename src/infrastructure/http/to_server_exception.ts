import { MissingAccountContextError } from '@/core/context/account_context'
import { serverCodeKeys } from '@/core/errors/code_keys'
import {
  AuthenticationException,
  ConflictException,
  ForbiddenException,
  NetworkException,
  RateLimitException,
  UnknownServerException,
  ValidationException,
} from '@/core/exceptions/server_exception'
import { type JsonRecord, orNull, record } from '@/core/json/json_reader'
import type { HttpEngineError, HttpEngineRequest } from '@/platform/http/http_message'

const maxMessageLength = 200

/** Converts the error of a failed request into the exception that the application throws. */
export function toServerException(error: HttpEngineError): unknown {
  switch (error.kind) {
    case 'bad_response':
      return refusal(error)
    case 'cancelled':
      return new NetworkException('request_cancelled')
    case 'unknown':
      return isProgrammingError(error.cause) ? error.cause : new NetworkException('no_internet')
    default:
      return new NetworkException(error.kind)
  }
}

function refusal({ request, response }: HttpEngineError): unknown {
  const status = response?.status ?? null
  const body = orNull(record)(response?.data)
  const code = body?.code ?? null
  switch (status) {
    case 400:
    case 409:
    case 413:
    case 422: {
      const Refusal = status === 409 ? ConflictException : ValidationException
      return new Refusal(code === null ? 'errors.validation' : String(code))
    }
    case 401:
      return new AuthenticationException()
    case 403:
      return code === 'chat.profile.gallery.file_owner'
        ? new ValidationException(code)
        : new ForbiddenException()
    case 429:
      return new RateLimitException()
  }
  if (status === 404 && code === 'chat.profile.gallery.file_missing') return new ValidationException(code)
  return new UnknownServerException(unknownCode(status, code), {
    statusCode: status,
    request: describeRequest(request),
    serverMessage: body ? messageOf(body) : snippet(response?.data),
  })
}

function unknownCode(status: number | null, code: unknown): string {
  if (status === null || status < 500) return 'unknown_error'
  return typeof code === 'string' && serverCodeKeys.has(code) ? code : 'server_error'
}

function messageOf(body: JsonRecord): string | null {
  const { message, error, detail, title, code } = body
  return [message, error, detail, title, code].map(snippet).find((text) => text !== null) ?? null
}

function snippet(value: unknown): string | null {
  if (typeof value !== 'string') return null
  const text = withoutPersonalData(value.trim().replace(/\s+/g, ' '))
  return text.length > maxMessageLength ? `${text.slice(0, maxMessageLength)}…` : text || null
}

/** Removes phone numbers, e-mail addresses, bank accounts and tokens: services may repeat them from the request. */
function withoutPersonalData(text: string): string {
  return text
    .replace(/(?<!\S)[^\s@]+@\S+/g, '[email]')
    .replace(/(?=\S*\d)[\w.+=~-]{40,}/g, '[token]')
    .replace(/(?:\+|%2B)?\p{Nd}(?:[ ().-]*\p{Nd}){7,}/giu, '[number]')
}

/** Returns method and path for error reports, without host, query, signed image address and phone number. */
function describeRequest({ method, url }: HttpEngineRequest): string {
  const path = new URL(url).pathname
  if (/\/[\w-]{43}\/rs:/.test(path)) return `${method} /[public-image]`
  return `${method} ${path.replace(/(\/Verification\/).+/, '$1[mobile]')}`
}

/** Whether the cause is a bug in the program, which must not be taken for a bad connection. */
function isProgrammingError(cause: unknown): boolean {
  return [MissingAccountContextError, TypeError, RangeError, ReferenceError].some(
    (type) => cause instanceof type,
  )
}
