/** The chat service has refused an event that was sent to it, or has not replied. */
export class SocketPushException extends Error {
  override readonly name = 'SocketPushException'
  /** True if the service may have applied the event nevertheless. */
  readonly outcomeUnknown: boolean
  /** How long the service asks to wait before the next try; null if it does not say. */
  readonly retryAfterMs: number | null

  constructor(
    readonly reason: string,
    {
      outcomeUnknown = false,
      retryAfterMs = null,
    }: { outcomeUnknown?: boolean; retryAfterMs?: number | null } = {},
  ) {
    super(reason)
    this.outcomeUnknown = outcomeUnknown
    this.retryAfterMs = retryAfterMs
  }

  /** Refused for now only: the same event may be sent again later. */
  get retryableRejection(): boolean {
    return !this.outcomeUnknown && ['rate_limited', 'rate_limit_unavailable', 'busy'].includes(this.reason)
  }
}
