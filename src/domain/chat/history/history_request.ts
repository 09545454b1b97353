import type { Conversation } from '../chats/conversation'

/**
 * The direction in which history is fetched: `latest`, `forward` and `jump` lead to the newest messages, the others
 * fill in older ones.
 */
export type HistoryMode = 'latest' | 'forward' | 'backward' | 'jump' | 'catchup' | 'history'

/** A request for history, which the server answers in one or more pages. Each conversation has one at a time. */
export interface HistoryRequest extends Conversation {
  readonly sessionId: string
  /** Identifies the connection on which the request was made. */
  readonly epoch: string
  /** The newest message that the server was known to have when the request was made. */
  readonly expectedHead: string | null
  readonly mode: HistoryMode
  /** The message at which the request ends, if it continues an earlier one. */
  readonly snapshot: string | null
}
