import type { Conversation } from '../chats/conversation'
import type { PrivateMessage } from '../messages/private_message'
import type { ConversationSyncState } from './conversation_sync_state'

/** What a page says about the newest end of the history. */
export interface RecoveryEvidence {
  /** The walk has arrived there. */
  readonly reachedHead: boolean
  /** A message up to which the walk has still to go. */
  readonly head: string | null
}

/** A page that the server has sent for a request. */
export interface HistoryPage extends Conversation {
  readonly sessionId: string
  readonly pageIndex: number
  readonly messages: readonly PrivateMessage[]
  /** What is known of the conversation with this page. */
  readonly state: ConversationSyncState
  readonly evidence: RecoveryEvidence
}
