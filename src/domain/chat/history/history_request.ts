import type { Conversation } from '../chats/conversation'

/**
 * How a walk through the server's history goes: `latest`, `forward` and `jump` reach its newest end, the others fill
 * in what is older.
 */
export type HistoryMode = 'latest' | 'forward' | 'backward' | 'jump' | 'catchup' | 'history'

/** A walk that the server was asked for; a conversation has one at a time. */
export interface HistoryRequest extends Conversation {
  readonly sessionId: string
  /** The connection on which it was asked. */
  readonly epoch: string
  /** The newest message that the server was known to have then. */
  readonly expectedHead: string | null
  readonly mode: HistoryMode
  /** Up to where the walk goes, when an earlier one has begun it. */
  readonly snapshot: string | null
}
