import { concatMap, exhaustMap, filter, mergeMap, type OperatorFunction, Subject } from 'rxjs'
import { Cubit } from './cubit'

// biome-ignore lint/suspicious/noExplicitAny: an event's class only selects its handler, whatever it takes
type EventClass<E> = abstract new (...args: any[]) => E

/** How a handler treats events that come while it still works on an earlier one. */
export type EventFlow = 'concurrent' | 'sequential' | 'droppable'

type Flow = <E>(run: (event: E) => Promise<void>) => OperatorFunction<E, void>

const flows: Record<EventFlow, Flow> = {
  concurrent: (run) => mergeMap(run),
  sequential: (run) => concatMap(run),
  droppable: (run) => exhaustMap(run),
}

/**
 * A state holder that is driven by events, for those that must be queued or dropped; each event class has one handler.
 * All others are a `Cubit` with methods.
 */
export abstract class Bloc<E extends object, S, Effect = never> extends Cubit<S, Effect> {
  private readonly events = new Subject<E>()

  add(event: E): void {
    if (!this.isClosed) this.events.next(event)
  }

  /**
   * Handlers run side by side unless `flow` says otherwise; an error in one ends neither the others nor the next
   * events.
   */
  protected on<T extends E>(
    type: EventClass<T>,
    handler: (event: T) => void | Promise<void>,
    { flow = 'concurrent' }: { flow?: EventFlow } = {},
  ): void {
    const events = this.events.pipe(filter((event): event is T => event instanceof type))
    const run = async (event: T) => {
      try {
        await handler(event)
      } catch (error) {
        // Left uncaught, it reaches the page's error hooks like that of any other callback.
        void Promise.reject(error)
      }
    }
    this.own(events.pipe(flows[flow](run)).subscribe())
  }
}
