import { BehaviorSubject } from 'rxjs'

/** A message on screen; its number tells it from an equal one before it. */
export type Floating<T> = T & { readonly id: number }

/** The place above all pages where one message of a kind can stand; a new one takes the place at once. */
export class FloatingSlot<T extends object> {
  readonly current$ = new BehaviorSubject<Floating<T> | null>(null)
  private lastId = 0

  show(message: T): void {
    this.current$.next({ ...message, id: ++this.lastId })
  }

  clear(): void {
    if (this.current$.value) this.current$.next(null)
  }

  /** A message that has run its course takes only itself away, never its successor. */
  finish(id: number): void {
    if (this.current$.value?.id === id) this.clear()
  }
}
