const baseDelay = 1_000
const maximumDelay = 30_000
const jitter = 0.2

export const SocketReconnectPolicy = {
  /**
   * Returns the milliseconds before a retry: exponential backoff with jitter, so that not all clients come back at the
   * same moment. `attempt` is 1 for the first retry after a failure.
   */
  nextDelay(attempt: number): number {
    const delay = Math.min(baseDelay * 2 ** (Math.max(attempt, 1) - 1), maximumDelay)
    return Math.round(delay * (1 + jitter * (2 * Math.random() - 1)))
  },
}
