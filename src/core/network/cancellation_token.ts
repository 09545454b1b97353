/** Ends the requests that were given it. */
export class CancellationToken {
  private readonly controller = new AbortController()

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
