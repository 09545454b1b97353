/*
 * Connects the domain's sync repository to the DAOs for sync states, history requests and missing
 * messages, which share one database. Most operations pass straight through to a DAO; storing a
 * page is the exception, with several steps in one transaction and a conversion of the rows after
 * it. A request has to be started before its pages are reconciled, since each page advances the
 * open request. The operations that return promises run under the guard, labelled with their
 * names.
 */
import type { Observable } from 'rxjs'
import type { SecureTimeService } from '@/application/device/secure_time_service'
import type { Guard } from '@/core/errors/guard'
import type { Conversation } from '@/domain/chat/chats/conversation'
import { ConversationSyncRepository } from '@/domain/chat/history/conversation_sync_repository'
import type { ConversationSyncState } from '@/domain/chat/history/conversation_sync_state'
import type { HistoryPage } from '@/domain/chat/history/history_page'
import type { HistoryRequest } from '@/domain/chat/history/history_request'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import { ObsoleteWorkException, whileCurrent } from '@/platform/promises/while_current'
import { toPrivateMessageRow } from '../messages/private_message_mapper'
import type { PrivateMessageReader } from '../messages/private_message_reader'
import { ConversationSyncDao } from './conversation_sync_dao'
import { storeHistoryPage } from './history_page_dao'
import { HistoryRecoveryDao } from './history_recovery_dao'
import { HistoryRequestDao } from './history_request_dao'

export class ConversationSyncRepositoryImpl extends ConversationSyncRepository {
  private readonly states: ConversationSyncDao
  private readonly requests: HistoryRequestDao
  private readonly recovery: HistoryRecoveryDao

  constructor(
    private readonly database: AppDatabase,
    private readonly reader: PrivateMessageReader,
    private readonly time: SecureTimeService,
    private readonly guard: Guard,
  ) {
    super()
    this.states = new ConversationSyncDao(database)
    this.requests = new HistoryRequestDao(database)
    this.recovery = new HistoryRecoveryDao(database)
  }

  databaseNamespace(accountId: string): Promise<string> {
    return this.run('databaseNamespace', () => this.states.databaseNamespace(accountId))
  }

  syncState(conversation: Conversation): Promise<ConversationSyncState> {
    return this.run('syncState', () => this.states.syncState(conversation))
  }

  startHistoryRequest(request: HistoryRequest): Promise<void> {
    return this.run('startHistoryRequest', () => this.requests.startHistoryRequest(request))
  }

  /**
   * A `sessionId` other than that of the open request changes nothing, so a late cancel cannot end
   * the request that came after it.
   */
  cancelHistoryRequest(conversation: Conversation, sessionId: string): Promise<void> {
    return this.run('cancelHistoryRequest', () => this.requests.cancelHistoryRequest(conversation, sessionId))
  }

  /**
   * Rejects if the page is obsolete or not the next one of its request. The result can be shorter
   * than `page.messages`, because refused messages, such as deleted ones, are left out.
   */
  reconcileHistory(page: HistoryPage, isCurrent: () => boolean): Promise<PrivateMessage[]> {
    const still = whileCurrent(isCurrent)
    const { sessionId, pageIndex, messages, ...rest } = page
    return this.run('reconcileHistory', async () => {
      const stored = await this.database.transaction(async () => {
        const namespace = await still(this.states.databaseNamespace(page.accountId))
        // The ranges in `page.state` describe what one particular database holds. Saved into
        // another, they would claim messages that it lacks.
        if (namespace !== page.state.namespace)
          throw new ObsoleteWorkException('Obsolete database generation')
        // Advancing comes first, so a repeated or skipped page fails before any message is
        // written. Sharing the transaction keeps the page counter and the stored messages in step.
        await still(this.requests.advanceHistoryRequest(page, sessionId, pageIndex))
        // `still` checks `isCurrent` once more before the commit, so that an obsolete page is not stored.
        return still(
          this.database.perform(storeHistoryPage, {
            ...rest,
            sessionId,
            messages: messages.map((message) => ({
              row: toPrivateMessageRow(message),
              clientKey: message.clientKey,
            })),
            now: this.time.now(),
          }),
        )
      })
      // Runs after the transaction, so an error in `read` rejects the call although the page stays
      // stored.
      return stored.map((row) => this.reader.read(row))
    })
  }

  watchHistoryRecoveryNeeded(conversation: Conversation): Observable<boolean> {
    return this.recovery.watchHistoryRecoveryNeeded(conversation)
  }

  /**
   * Takes a function, not a promise, so that the guard itself starts the work. For example,
   * `syncState` is observed as `ConversationSyncRepository.syncState`.
   */
  private run<T>(operation: string, action: () => Promise<T>): Promise<T> {
    return this.guard.observe(action, `ConversationSyncRepository.${operation}`)
  }
}
