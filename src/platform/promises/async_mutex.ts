/**
 * Runs asynchronous work one piece after another, in the order of the calls. An action must not await
 * another one of the same lock: it would wait for itself.
 */
export class AsyncMutex {
  private tail: Promise<unknown> = Promise.resolve()

  synchronized<T>(action: () => Promise<T>): Promise<T> {
    const result = this.tail.then(action)
    // The error belongs to this caller alone; the next action runs all the same.
    this.tail = result.catch(() => {})
    return result
  }
}
