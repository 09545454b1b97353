import { Observable, Subject, Subscription, type TeardownLogic } from 'rxjs'
import { equalValues } from './equal_values'

/**
 * Holds one state of a screen or feature and publishes each change; views read it with `useCubitState`. One-time
 * events, such as a notice or "this page can close", are effects: views react to them with `useEffects`.
 */
export abstract class Cubit<S, Effect = never> {
  private current: S
  private readonly changes = new Subject<S>()
  private readonly announcements = new Subject<Effect>()
  private readonly owned = new Subscription()
  private readonly requests = new Map<string, number>()
  private readonly underway = new Set<string>()

  constructor(initial: S) {
    this.current = initial
  }

  get state(): S {
    return this.current
  }

  /** Emits every new state, but not the current one on subscription. */
  readonly stream: Observable<S> = new Observable((subscriber) => this.changes.subscribe(subscriber))

  /** Emits every effect, even if it equals the last one. A subscriber gets no earlier ones. */
  readonly effects: Observable<Effect> = new Observable((subscriber) =>
    this.announcements.subscribe(subscriber),
  )

  get isClosed(): boolean {
    return this.owned.closed
  }

  /** Ends everything that was passed to `own`. After that, states and effects are ignored. */
  close(): void {
    this.owned.unsubscribe()
    this.changes.complete()
    this.announcements.complete()
  }

  /** Publishes a state, unless it equals the present one or the holder is closed. */
  protected emit(next: S): void {
    if (this.isClosed || equalValues(next, this.current)) return
    this.current = next
    this.changes.next(next)
  }

  /** Calls `emit` with a copy of the current state in which some fields are changed. */
  protected patch(changes: Partial<S>): void {
    this.emit({ ...this.current, ...changes })
  }

  protected announce(effect: Effect): void {
    if (!this.isClosed) this.announcements.next(effect)
  }

  /** Registers a subscription or clean-up function, which `close` ends or calls. */
  protected own(resource: TeardownLogic): void {
    this.owned.add(resource)
  }

  /**
   * Begins a request and returns a function that tells after each await whether the request's answer is still wanted.
   * It is not if the holder is closed, a newer request of the same name has begun, or `stillTrue` returns false (for
   * example because the account has changed).
   */
  protected begin(request: string, stillTrue: () => boolean = () => true): () => boolean {
    const turn = (this.requests.get(request) ?? 0) + 1
    this.requests.set(request, turn)
    return () => !this.isClosed && this.requests.get(request) === turn && stillTrue()
  }

  /** Runs the work, unless the holder is closed or earlier work of the same name is still running. */
  protected async once(name: string, work: () => Promise<void>): Promise<void> {
    if (this.isClosed || this.underway.has(name)) return
    this.underway.add(name)
    await work().finally(() => this.underway.delete(name))
  }
}
