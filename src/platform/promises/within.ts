import { firstValueFrom, from, timeout } from 'rxjs'

/** Resolves with the answer, or rejects with a `TimeoutError` if that takes longer. The work itself goes on. */
export function within<T>(milliseconds: number, answer: Promise<T>): Promise<T> {
  return firstValueFrom(from(answer).pipe(timeout(milliseconds)))
}
