/**
 * - `expected`: part of ordinary use; nobody needs to hear of it.
 * - `degraded`: something works worse than it should.
 * - `defect`: a fault of the program or of a service.
 */
export type ErrorDisposition = 'expected' | 'degraded' | 'defect'

/** By the literal names of the classes, which also survive the way out of a worker. */
const dispositions: ReadonlyMap<string, ErrorDisposition> = new Map([
  ...names('expected', [
    'NetworkException',
    'UnansweredException',
    'ValidationException',
    'AuthenticationException',
    'ForbiddenException',
    'ValidationFailure',
    'NetworkFailure',
    'UnansweredFailure',
    'ForbiddenFailure',
    'AuthenticationFailure',
    'FileTooLargeFailure',
    // Another window, or an earlier run, is at the same payment.
    'PaymentAttemptException',
    // What the browser and its libraries throw for a lost connection, a time-out and a cancellation.
    'NetworkError',
    'TimeoutError',
    'AbortError',
    'ObsoleteWorkException',
    'TransportException',
  ]),
  ...names('degraded', [
    'DegradedOperationError',
    'CryptoCorruptedException',
    'CryptoKeyMismatchException',
    'RateLimitException',
    'SocketPushException',
    'RateLimitFailure',
    'StorageFailure',
    'CryptoKeyMismatchFailure',
    'CryptoCorruptedFailure',
  ]),
])

export function classifyError(error: unknown): ErrorDisposition {
  return dispositions.get(errorName(error)) ?? 'defect'
}

/** The class of anything thrown; for other values than objects, their type. */
export function errorName(error: unknown): string {
  const isNamed = typeof error === 'object' && error !== null && 'name' in error
  return isNamed && typeof error.name === 'string' ? error.name : typeof error
}

function names(disposition: ErrorDisposition, classes: string[]): [string, ErrorDisposition][] {
  return classes.map((name) => [name, disposition])
}
