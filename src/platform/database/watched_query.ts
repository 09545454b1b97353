import { distinctUntilChanged, filter, Observable } from 'rxjs'
import { equalValues } from '@/platform/state_holders/equal_values'
import type { ChangeSet } from './change_set'
import { DatabaseError } from './database_error'

/**
 * Reads at once and after each commit that touched one of the tables. One reading follows the other, so that a
 * slow one never brings an older result after a newer one; commits during a reading lead to one more.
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
          // It waited behind a transaction that was given up; nothing is wrong with the reading itself.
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
