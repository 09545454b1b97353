import { firstValueFrom, from, timeout } from 'rxjs'

/** The answer, or a time-out error when it takes longer. The work itself goes on. */
export function within<T>(milliseconds: number, answer: Promise<T>): Promise<T> {
  return firstValueFrom(from(answer).pipe(timeout(milliseconds)))
}
