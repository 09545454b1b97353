import { type Failure, NetworkFailure } from './failure'

export interface Success<T> {
  readonly ok: true
  readonly value: T
  /** The service's own answer, when it is still on its way and `value` is what was stored of an earlier one. */
  readonly later?: Promise<Result<T>>
}

export interface Failed {
  readonly ok: false
  readonly failure: Failure
}

/** The answer of every use case and repository. */
export type Result<T> = Success<T> | Failed

export function success(): Success<void>
export function success<T>(value: T): Success<T>
export function success<T>(value?: T): Success<T | undefined> {
  return { ok: true, value }
}

export function failed(failure: Failure): Failed {
  return { ok: false, failure }
}

/** The result with its value changed; a failure passes through. */
export function mapResult<T, R>(result: Result<T>, change: (value: T) => R): Result<R> {
  if (!result.ok) return result
  const changed = success(change(result.value))
  const later = result.later?.then((answer) => mapResult(answer, change))
  return later ? { ...changed, later } : changed
}

/** The value, or the fallback when there is only a failure that the caller can do without. */
export function valueOr<T, F>(result: Result<T>, fallback: F): T | F {
  return result.ok ? result.value : fallback
}

/** Something was heard: a refusal is an answer, too. */
export const isAnswer = (result: Result<unknown>): boolean =>
  result.ok || !(result.failure instanceof NetworkFailure)

/** The service's own answer once it is there; what was stored stays where none comes. */
export async function awaitLater<T>(result: Result<T>): Promise<Result<T>> {
  const answer = result.ok ? await result.later : null
  return answer && isAnswer(answer) ? answer : result
}

/** What guarded work has answered that answers results itself. */
export function flatResult<T>(result: Result<Result<T>>): Result<T> {
  return result.ok ? result.value : result
}
