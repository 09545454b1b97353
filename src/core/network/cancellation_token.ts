/** Ends the requests that were given it. */
export class CancellationToken {
  private readonly controller = new AbortController()

  /** The work that a signal cancels takes its requests along. */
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
