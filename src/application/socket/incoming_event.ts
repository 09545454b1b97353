import type { JsonRecord } from '@/core/json/json_reader'
import type { PendingSeenSession } from './pending_seen_session'

/** An event as the chat service has sent it, with details that are known only at its arrival. */
export interface IncomingEvent {
  readonly event: string
  readonly payload: JsonRecord
  /**
   * When a read receipt came that the peer had just sent, by `SecureTimeService`. Null for other events, and while the
   * gate is not open: a receipt that comes then may be old.
   */
  readonly liveReceiptArrivalMillis: number | null
  /**
   * When a read receipt for single messages came, by the monotonic clock, which nobody can set; null for other events.
   */
  readonly monotonicReceivedMillis: number | null
  /** The sign-in during which the event came. The event's handler runs within it. */
  readonly pendingSeenSession: PendingSeenSession
}
