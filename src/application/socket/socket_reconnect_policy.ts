const baseDelay = 1_000
const maximumDelay = 30_000
const jitter = 0.2

export const SocketReconnectPolicy = {
  /**
   * Milliseconds to wait before a try, 1 being the first after a failure: ever longer, and never quite the same,
   * so that not all clients come back at one moment.
   */
  nextDelay(attempt: number): number {
    const delay = Math.min(baseDelay * 2 ** (Math.max(attempt, 1) - 1), maximumDelay)
    return Math.round(delay * (1 + jitter * (2 * Math.random() - 1)))
  },
}
