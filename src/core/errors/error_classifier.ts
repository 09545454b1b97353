/**
 * How serious an error is:
 * - `expected`: part of ordinary use; not reported.
 * - `degraded`: something works worse than it should; reported as a warning.
 * - `defect`: a fault of the program or of a service; reported as an error.
 */
export type ErrorDisposition = 'expected' | 'degraded' | 'defect'

/** Uses the names of the classes, because an error that comes from a worker keeps its name, but can lose its class. */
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
    // Thrown, for example, while other work changes the account's withdrawal, or if an earlier run of the application
    // has left its lock on it.
    'PaymentAttemptException',
    // The browser and its libraries throw these three for a lost connection, a timeout and a cancellation.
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

/** Returns the name of an error; for a value without a name, its `typeof`. */
export function errorName(error: unknown): string {
  const isNamed = typeof error === 'object' && error !== null && 'name' in error
  return isNamed && typeof error.name === 'string' ? error.name : typeof error
}

function names(disposition: ErrorDisposition, classes: string[]): [string, ErrorDisposition][] {
  return classes.map((name) => [name, disposition])
}
