import { asapScheduler, filter, type Observable, observeOn, Subject } from 'rxjs'

export type EventType<E> = abstract new (...args: never[]) => E

/**
 * Delivers each event to the listeners that are subscribed when it is published. They are called after `publish` has
 * returned, in the order of publishing.
 */
export class EventBus<E extends object> {
  private readonly events = new Subject<E>()

  publish(event: E): void {
    this.events.next(event)
  }

  /** The events of one class and of those derived from it. */
  on<T extends E>(type: EventType<T>): Observable<T> {
    return this.events.pipe(
      filter((event): event is T => event instanceof type),
      observeOn(asapScheduler),
    )
  }
}
