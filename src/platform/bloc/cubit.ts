import { Observable, Subject, Subscription, type TeardownLogic } from 'rxjs'
import { equalValues } from './equal_values'

/** Holds one state of a screen or feature and publishes each change; views read it with `useBlocState`. */
export abstract class Cubit<S> {
  private current: S
  private readonly changes = new Subject<S>()
  private readonly owned = new Subscription()
  private readonly requests = new Map<string, number>()

  constructor(initial: S) {
    this.current = initial
  }

  get state(): S {
    return this.current
  }

  /** Every state from now on, without the present one. */
  readonly stream: Observable<S> = new Observable((subscriber) => this.changes.subscribe(subscriber))

  get isClosed(): boolean {
    return this.owned.closed
  }

  /** Ends what `own` was given; late answers then change nothing. */
  close(): void {
    this.owned.unsubscribe()
    this.changes.complete()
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
}
