import { distinctUntilChanged, filter, Observable } from 'rxjs'
import { equalValues } from '@/platform/state_holders/equal_values'
import type { ChangeSet } from './change_set'
import { DatabaseError } from './database_error'

/**
 * Emits the result of `read` at once, and again whenever a commit to one of the tables has changed the result. Only one
 * reading runs at a time, so that a slow one never delivers an older result after a newer one. Commits during a reading
 * lead to one more reading.
 */
export function watchedQuery<T>(
  commits: Observable<ChangeSet>,
  tables: readonly string[],
  read: () => Promise<T>,
): Observable<T> {
  return new Observable<T>((subscriber) => {
    let isReading = false
    let isOutdated = false

    const refresh = async () => {
      isOutdated = true
      if (isReading) return
      isReading = true
      while (isOutdated && !subscriber.closed) {
        isOutdated = false
        try {
          subscriber.next(await read())
        } catch (error) {
          // The reading only waited behind a transaction that stalled, so it is repeated.
          if (error instanceof DatabaseError && error.reason === 'stalled') isOutdated = true
          else subscriber.error(error)
        }
      }
      isReading = false
    }

    const touched = commits.pipe(filter((changed) => tables.some((table) => changed.tables.has(table))))
    subscriber.add(touched.subscribe(refresh))
    refresh()
  }).pipe(distinctUntilChanged<T>(equalValues))
}
