/**
 * Runs asynchronous actions one after another, in the order of the calls. An action must not await another one of the
 * same mutex, which would be a deadlock.
 */
export class AsyncMutex {
  private tail: Promise<unknown> = Promise.resolve()

  synchronized<T>(action: () => Promise<T>): Promise<T> {
    const result = this.tail.then(action)
    // Only this caller gets the error. The next action runs in any case.
    this.tail = result.catch(() => {})
    return result
  }

  /**
   * Like `synchronized`, but an action that is cancelled before its turn rejects at once and never runs. One that has
   * begun is not cancelled.
   */
  cancellable<T>(signal: AbortSignal, action: () => Promise<T>): Promise<T> {
    return new Promise((resolve, reject) => {
      signal.throwIfAborted()
      const leave = () => reject(signal.reason)
      signal.addEventListener('abort', leave)
      const turn = async () => {
        signal.removeEventListener('abort', leave)
        signal.throwIfAborted()
        return action()
      }
      this.synchronized(turn).then(resolve, reject)
    })
  }
}
