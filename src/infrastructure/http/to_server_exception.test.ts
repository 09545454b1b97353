import { describe, expect, it } from 'vitest'
import { MissingAccountContextError } from '@/core/context/account_context'
import { HttpEngineError, type HttpErrorKind } from '@/platform/http/http_message'
import { toServerException } from './to_server_exception'

const answered = (status: number, data: unknown, url = 'https://host/chat/api/chats?token=t') =>
  toServerException(
    new HttpEngineError('bad_response', { method: 'GET', url }, { status, data, headers: new Headers() }),
  )

describe('a refused request', () => {
  it.each<[status: number, body: unknown, exception: string, code: string]>([
    [400, { code: 'chat.username.taken' }, 'ValidationException', 'chat.username.taken'],
    [409, { code: 12 }, 'ValidationException', '12'],
    [413, {}, 'ValidationException', 'errors.validation'],
    [422, 'a text', 'ValidationException', 'errors.validation'],
    [401, { code: 'x' }, 'AuthenticationException', 'authentication_error'],
    [403, { code: 'x' }, 'ForbiddenException', 'forbidden'],
    [
      403,
      { code: 'chat.profile.gallery.file_owner' },
      'ValidationException',
      'chat.profile.gallery.file_owner',
    ],
    [
      404,
      { code: 'chat.profile.gallery.file_missing' },
      'ValidationException',
      'chat.profile.gallery.file_missing',
    ],
    [404, { code: 'security.sms.send_code_failure' }, 'UnknownServerException', 'unknown_error'],
    [429, null, 'RateLimitException', 'rate_limit_exceeded'],
    [
      503,
      { code: 'security.sms.send_code_failure' },
      'UnknownServerException',
      'security.sms.send_code_failure',
    ],
    [500, { code: 'x' }, 'UnknownServerException', 'server_error'],
    [302, null, 'UnknownServerException', 'unknown_error'],
  ])('%s %j throws %s %s', (status, body, name, code) => {
    expect(answered(status, body)).toMatchObject({ name, code })
  })

  it.each<[body: unknown, details: string]>([
    [{ message: ' no \n  space ', detail: 'x' }, 'HTTP 500 GET /chat/api/chats — no space'],
    [{ message: ' ', error: 5, title: 'Busy' }, 'HTTP 500 GET /chat/api/chats — Busy'],
    ['x'.repeat(250), `HTTP 500 GET /chat/api/chats — ${'x'.repeat(200)}…`],
    [[], 'HTTP 500 GET /chat/api/chats'],
    // Personal data is removed.
    [{ error: 'SMS to +98 912-000-0001 failed' }, 'HTTP 500 GET /chat/api/chats — SMS to [number] failed'],
    [
      'No route /Verification/%2B989120000001',
      'HTTP 500 GET /chat/api/chats — No route /Verification/[number]',
    ],
    [
      { error: `No IBAN IR12 0170 0000 0010 0003 2345 67 for ${'aB3-'.repeat(12)}` },
      'HTTP 500 GET /chat/api/chats — No IBAN IR[number] for [token]',
    ],
    ['a.b@mail.com is ۰۹۱۲۰۰۰۰۰۰۱, not 404', 'HTTP 500 GET /chat/api/chats — [email] is [number], not 404'],
    [`${'x'.repeat(195)} 09120000001`, `HTTP 500 GET /chat/api/chats — ${'x'.repeat(195)} [num…`],
  ])('adds the server’s message for the developers', (body, details) => {
    expect(answered(500, body)).toHaveProperty('message', `server_error — ${details}`)
  })

  it.each([
    [
      'https://host/security/api/v1/Verification/%2B989120000001',
      'GET /security/api/v1/Verification/[mobile]',
    ],
    [`https://images/${'aB-_'.repeat(10)}abc/rs:fit/x.jpg`, 'GET /[public-image]'],
    ['https://host', 'GET /'],
  ])('keeps what is secret in %s out of reports', (url, request) => {
    expect(answered(500, null, url)).toHaveProperty('message', `server_error — HTTP 500 ${request}`)
  })
})

describe('a request without an answer', () => {
  const failed = (kind: HttpErrorKind, cause?: unknown) =>
    toServerException(new HttpEngineError(kind, { method: 'GET', url: 'https://host' }, null, cause))

  it.each<[HttpErrorKind, code: string]>([
    ['connection_timeout', 'connection_timeout'],
    ['send_timeout', 'send_timeout'],
    ['receive_timeout', 'receive_timeout'],
    ['connection_error', 'connection_error'],
    ['cancelled', 'request_cancelled'],
    ['unknown', 'no_internet'],
  ])('%s throws a NetworkException %s', (kind, code) => {
    expect(failed(kind, new Error('storage'))).toMatchObject({ name: 'NetworkException', code })
  })

  it('does not hide a fault of the program', () => {
    const fault = new MissingAccountContextError()
    expect(failed('unknown', fault)).toBe(fault)
  })
})
