/*
 * Checks which errors the sink reports, at what level, for which account and how often. A fake
 * report function records what it receives, and the sink calls it during capture, so the tests can
 * look at the records without waiting.
 */
import { describe, expect, it, vi } from 'vitest'
import { AccountContext } from '@/core/context/account_context'
import {
  AuthenticationException,
  NetworkException,
  RateLimitException,
  UnknownServerException,
  ValidationException,
} from '@/core/exceptions/server_exception'
import { type CapturedError, DefaultErrorSink } from './default_error_sink'
import { NetworkFailure, ServerFailure, StorageFailure } from './failure'

function setUp(signedInAccountId: () => string | null = () => null) {
  // sentAs is the account in whose context the report function ran. It is kept apart from
  // accountId, which is only a field of the report, so a test can tell that both agree.
  const reports: (CapturedError & { sentAs: string | null })[] = []
  const report = vi.fn(async (captured: CapturedError) => {
    reports.push({ ...captured, sentAs: AccountContext.currentIdOrNull })
  })
  return { sink: new DefaultErrorSink(report, signedInAccountId), report, reports }
}

describe('DefaultErrorSink', () => {
  // The level undefined means that no report was made, because reports[0] does not exist then.
  // Even a thrown undefined is reported as an error.
  it.each<[error: unknown, level: string | undefined]>([
    [new ValidationException('taken'), undefined],
    [new AuthenticationException(), undefined],
    [new NetworkException('no_internet'), undefined],
    [new NetworkFailure(), undefined],
    [new DOMException('Gone', 'AbortError'), undefined],
    [new RateLimitException(), 'warning'],
    [new StorageFailure(), 'warning'],
    [new UnknownServerException('x', { statusCode: 500, request: '', serverMessage: null }), 'error'],
    [new ServerFailure(), 'error'],
    [new TypeError('broken'), 'error'],
    [undefined, 'error'],
  ])('reports %s with the level %s', (error, level) => {
    const { sink, reports } = setUp()
    sink.capture(error, 'here')
    expect(reports[0]?.level).toBe(level)
  })

  it('reports an error for the account whose work failed, otherwise for the one on screen, otherwise for none', () => {
    const { sink, reports } = setUp(() => 'on screen')
    AccountContext.run('working', () => sink.capture(new Error(), 'here'))
    sink.capture(new Error(), 'here')
    // A separate sink whose account lookup throws, as it can early during the start. The report
    // still goes out, without an account.
    const early = setUp(() => {
      throw new Error('not registered')
    })
    early.sink.capture(new Error(), 'here')
    expect([...reports, ...early.reports].map(({ accountId, sentAs }) => [accountId, sentAs])).toEqual([
      ['working', 'working'],
      ['on screen', 'on screen'],
      [null, null],
    ])
  })

  it('stops after 200 reports, and ignores errors that reporting itself causes', async () => {
    const { sink, report } = setUp()
    // The inner capture comes while the outer one is still running and is dropped. The rejection
    // that follows must be handled by the sink, since Vitest counts unhandled rejections as
    // errors.
    report.mockImplementation(async () => {
      sink.capture(new Error('while reporting'), 'there')
      throw new Error('not delivered')
    })
    // Each round makes a new Error, so the check for repeated errors drops none of them; the limit
    // alone stops the last 5 of 205.
    for (let i = 0; i < 205; i++) sink.capture(new Error(), 'here')
    expect(report).toHaveBeenCalledTimes(200)
  })

  it('reports an error only once, even if several guards catch it', () => {
    const { sink, reports } = setUp()
    const error = new Error()
    for (const origin of ['repository', 'use case']) sink.capture(error, origin)
    expect(reports.map(({ origin }) => origin)).toEqual(['repository'])
  })

  it('does not throw if the report function is not available yet', () => {
    // This function throws at once instead of returning a rejected promise, so the catch on the
    // promise never comes into play and the try block in capture has to deal with it.
    const sink = new DefaultErrorSink(
      () => {
        throw new Error('not registered')
      },
      () => null,
    )
    expect(() => sink.capture(new Error(), 'here')).not.toThrow()
  })
})
