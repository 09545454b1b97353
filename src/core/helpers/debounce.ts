import { debounceTime, type Observable } from 'rxjs'

/** Passes the last event of a burst, once the user has paused for 700 ms; for `shape` of `Bloc.on`. */
export function debounce<E>(events: Observable<E>): Observable<E> {
  return events.pipe(debounceTime(700))
}
