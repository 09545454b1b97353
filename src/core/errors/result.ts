import { type Failure, NetworkFailure } from './failure'

export interface Success<T> {
  readonly ok: true
  readonly value: T
  /** The service's answer, if it is still pending and `value` is only the stored copy of an earlier one. */
  readonly later?: Promise<Result<T>>
}

export interface Failed {
  readonly ok: false
  readonly failure: Failure
}

/** What use cases and repositories return: a value, or the failure. */
export type Result<T> = Success<T> | Failed

export function success(): Success<void>
export function success<T>(value: T): Success<T>
export function success<T>(value?: T): Success<T | undefined> {
  return { ok: true, value }
}

export function failed(failure: Failure): Failed {
  return { ok: false, failure }
}

/** Converts the value of a result, and that of its later answer. A failure is returned as it is. */
export function mapResult<T, R>(result: Result<T>, change: (value: T) => R): Result<R> {
  if (!result.ok) return result
  const changed = success(change(result.value))
  const later = result.later?.then((answer) => mapResult(answer, change))
  return later ? { ...changed, later } : changed
}

/** Returns the value, or the fallback after a failure. For values that the caller can do without. */
export function valueOr<T, F>(result: Result<T>, fallback: F): T | F {
  return result.ok ? result.value : fallback
}

/** Whether there was an answer at all. A refusal is an answer, too. */
export const isAnswer = (result: Result<unknown>): boolean =>
  result.ok || !(result.failure instanceof NetworkFailure)

/** Waits for the service's own answer and returns it, or the stored value if no answer comes. */
export async function awaitLater<T>(result: Result<T>): Promise<Result<T>> {
  const answer = result.ok ? await result.later : null
  return answer && isAnswer(answer) ? answer : result
}

/** Unwraps the result of guarded work that returns a `Result` itself. */
export function flatResult<T>(result: Result<Result<T>>): Result<T> {
  return result.ok ? result.value : result
}
