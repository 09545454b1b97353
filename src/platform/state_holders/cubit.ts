import { Observable, Subject, Subscription, type TeardownLogic } from 'rxjs'
import { equalValues } from './equal_values'

/**
 * Holds one state of a screen or feature and publishes each change; views read it with `useCubitState`. What it says
 * once, such as a notice or "this page can close", is an effect: views react with `useEffects`.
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

  /** Every state from now on, without the present one. */
  readonly stream: Observable<S> = new Observable((subscriber) => this.changes.subscribe(subscriber))

  /** Whoever listens hears each effect, also two equal ones in a row; nobody hears earlier ones. */
  readonly effects: Observable<Effect> = new Observable((subscriber) =>
    this.announcements.subscribe(subscriber),
  )

  get isClosed(): boolean {
    return this.owned.closed
  }

  /** Ends what `own` was given; late answers then change nothing. */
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

  /** `emit` of the present state with some fields changed. */
  protected patch(changes: Partial<S>): void {
    this.emit({ ...this.current, ...changes })
  }

  protected announce(effect: Effect): void {
    if (!this.isClosed) this.announcements.next(effect)
  }

  /** A subscription, timer or clean-up that ends with this holder. */
  protected own(resource: TeardownLogic): void {
    this.owned.add(resource)
  }

  /**
   * Begins a request and answers a check for after each wait: is its answer still wanted? Not when the holder
   * is closed, a newer request of the same name has begun, or `stillTrue` (the account, say) no longer holds.
   */
  protected begin(request: string, stillTrue: () => boolean = () => true): () => boolean {
    const turn = (this.requests.get(request) ?? 0) + 1
    this.requests.set(request, turn)
    return () => !this.isClosed && this.requests.get(request) === turn && stillTrue()
  }

  /** Does nothing while earlier work of the same name is under way. */
  protected async once(name: string, work: () => Promise<void>): Promise<void> {
    if (this.isClosed || this.underway.has(name)) return
    this.underway.add(name)
    await work().finally(() => this.underway.delete(name))
  }
}
