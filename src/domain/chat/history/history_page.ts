import type { Conversation } from '../chats/conversation'
import type { PrivateMessage } from '../messages/private_message'
import type { ConversationSyncState } from './conversation_sync_state'

/** What a page says about the newest end of the history. */
export interface RecoveryEvidence {
  /** No further page is needed to reach this end. */
  readonly reachedHead: boolean
  /** A newer message that the next pages still have to reach; null if the page does not prove that there is one. */
  readonly head: string | null
}

/** A page that the server has sent for a request. */
export interface HistoryPage extends Conversation {
  readonly sessionId: string
  readonly pageIndex: number
  readonly messages: readonly PrivateMessage[]
  /** The sync state of the conversation after this page. */
  readonly state: ConversationSyncState
  readonly evidence: RecoveryEvidence
}
