import type { Observable } from 'rxjs'
import type { Conversation } from '../chats/conversation'
import type { PrivateMessage } from '../messages/private_message'
import type { ConversationSyncState } from './conversation_sync_state'
import type { HistoryPage } from './history_page'
import type { HistoryRequest } from './history_request'

/**
 * Which stretches of each conversation's history are on this device. Like the repositories of messages it throws what
 * goes wrong; an `ObsoleteWorkException` says that something newer has taken the place of what was asked for.
 */
export abstract class ConversationSyncRepository {
  /** Names the account's messages in this database to the server: local ids mean nothing in another one. */
  abstract databaseNamespace(accountId: string): Promise<string>
  abstract syncState(conversation: Conversation): Promise<ConversationSyncState>
  /** Takes the place of any earlier request of the conversation. */
  abstract startHistoryRequest(request: HistoryRequest): Promise<void>
  /** Does nothing when another request has taken its place. */
  abstract cancelHistoryRequest(conversation: Conversation, sessionId: string): Promise<void>
  /**
   * Stores a page with all that follows from it, or nothing of it: when `isCurrent` has turned false, or it is not the
   * next page of the open request. Answers its messages as they are stored, without those deleted here.
   */
  abstract reconcileHistory(page: HistoryPage, isCurrent: () => boolean): Promise<PrivateMessage[]>
  /** Whether the server is known to have a message that is missing here. */
  abstract watchHistoryRecoveryNeeded(conversation: Conversation): Observable<boolean>
}
