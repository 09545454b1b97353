import type { JsonRecord } from '@/core/json/json_reader'
import type { PendingSeenSession } from './pending_seen_session'

/** An event as the chat service sent it, with what only the moment of its arrival can tell. */
export interface IncomingEvent {
  readonly event: string
  readonly payload: JsonRecord
  /** The secure time at which a read receipt came in while everything was up to date; later it is no longer live. */
  readonly liveReceiptArrivalMillis: number | null
  /** When a read receipt came in, by the clock that nobody can set. */
  readonly monotonicReceivedMillis: number | null
  /** Whatever applies the event runs within it. */
  readonly pendingSeenSession: PendingSeenSession
}
