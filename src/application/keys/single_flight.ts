/** Calls with the same key share one load while it is running. */
export class SingleFlight<T> {
  private readonly running = new Map<string | number, Promise<T>>()

  run(key: string | number, load: () => Promise<T>): Promise<T> {
    const running = this.running.get(key)
    if (running) return running
    const loading = load().finally(() => {
      if (this.running.get(key) === loading) this.running.delete(key)
    })
    this.running.set(key, loading)
    return loading
  }

  /** Running loads still answer their callers, but later calls start a new load. */
  forget(): void {
    this.running.clear()
  }
}
