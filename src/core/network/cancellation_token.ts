/** Cancels all requests that were given this token. */
export class CancellationToken {
  private readonly controller = new AbortController()

  /** When `signal` is aborted, the token is cancelled, too. */
  constructor(signal?: AbortSignal) {
    if (signal?.aborted) this.cancel()
    else signal?.addEventListener('abort', () => this.cancel(), { once: true })
  }

  get signal(): AbortSignal {
    return this.controller.signal
  }

  get isCancelled(): boolean {
    return this.signal.aborted
  }

  cancel(): void {
    this.controller.abort()
  }
}
