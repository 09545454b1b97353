import type { Observable } from 'rxjs'
import type { Conversation } from '../chats/conversation'
import type { PrivateMessage } from '../messages/private_message'
import type { ConversationSyncState } from './conversation_sync_state'
import type { HistoryPage } from './history_page'
import type { HistoryRequest } from './history_request'

/**
 * Knows which ranges of each conversation's history are on this device. Errors are reported and thrown. An
 * `ObsoleteWorkException` means that the work is not wanted any more, for example because of a newer request.
 */
export abstract class ConversationSyncRepository {
  /**
   * Returns a random id for the account's data in this database. The server gets it together with local ids, because
   * local ids are valid only in this database.
   */
  abstract databaseNamespace(accountId: string): Promise<string>
  abstract syncState(conversation: Conversation): Promise<ConversationSyncState>
  /** Starts a request, which replaces any earlier one of the conversation. */
  abstract startHistoryRequest(request: HistoryRequest): Promise<void>
  /** Does nothing if another request has replaced this one. */
  abstract cancelHistoryRequest(conversation: Conversation, sessionId: string): Promise<void>
  /**
   * Stores the page with all its effects, and returns its messages as they are stored, without those that must not come
   * back. Throws and stores nothing if the page is obsolete: `isCurrent` has returned false, for example, or this is
   * not the next page of the open request.
   */
  abstract reconcileHistory(page: HistoryPage, isCurrent: () => boolean): Promise<PrivateMessage[]>
  /** Emits whether the server is known to have a message that is missing here. */
  abstract watchHistoryRecoveryNeeded(conversation: Conversation): Observable<boolean>
}
