import { BehaviorSubject } from 'rxjs'

/** A message on screen. The id tells it apart from an equal message that was shown before. */
export type Floating<T> = T & { readonly id: number }

/** Holds the one message of a kind, such as a toast, that is shown above all pages. A new one replaces it. */
export class FloatingSlot<T extends object> {
  readonly current$ = new BehaviorSubject<Floating<T> | null>(null)
  private lastId = 0

  show(message: T): void {
    this.current$.next({ ...message, id: ++this.lastId })
  }

  clear(): void {
    if (this.current$.value) this.current$.next(null)
  }

  /** Removes the message with this id, unless another one has replaced it already. */
  finish(id: number): void {
    if (this.current$.value?.id === id) this.clear()
  }
}
