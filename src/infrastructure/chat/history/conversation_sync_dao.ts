import type { Conversation } from '@/domain/chat/chats/conversation'
import {
  type ConversationSyncState,
  emptySyncState,
  readConversationSyncState,
} from '@/domain/chat/history/conversation_sync_state'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import { databaseNamespaceSettingKey } from '@/domain/settings/user_setting_keys'
import { AccountRecords } from '@/infrastructure/account/account_records'
import type { AppDatabase } from '@/infrastructure/database/app_database'

export const coverageKey = (peerId: string) => `chat.coverage.${peerId}`
/** The key of the record with the conversation's newest message that is not timed: its id as JSON, or null. */
export const ordinaryHeadKey = (peerId: string) => `chat.inboxHistoryHead.${peerId}`

/** Stores which ranges of each conversation's history are in this database. */
export class ConversationSyncDao {
  private readonly records: AccountRecords

  constructor(private readonly database: AppDatabase) {
    this.records = new AccountRecords(database)
  }

  /**
   * Returns the account's id for this database. A sync state with another id comes from another database, and is
   * worthless here.
   */
  async databaseNamespace(accountId: string): Promise<string> {
    const known = await this.records.getText(accountId, databaseNamespaceSettingKey)
    if (known !== null) return known
    await this.database.insertIfAbsent('user_settings', {
      user_account_id: accountId,
      setting_key: databaseNamespaceSettingKey,
      value: crypto.randomUUID(),
    })
    return this.databaseNamespace(accountId)
  }

  /** Returns the saved state, with the newest message that the server is known to have by now. */
  async syncState(conversation: Conversation): Promise<ConversationSyncState> {
    const { accountId, peerId } = conversation
    // Reads in parallel, because every chat that is opened waits for this.
    const [namespace, stored, chat] = await Promise.all([
      this.databaseNamespace(accountId),
      this.stored(conversation),
      this.database.first<{ head_message_id: string | null }>(
        'SELECT head_message_id FROM chats WHERE user_account_id=? AND peer_id=?',
        [accountId, peerId],
      ),
    ])
    if (stored && stored.namespace !== namespace) return emptySyncState(namespace)
    const state = stored ?? emptySyncState(namespace)
    return { ...state, serverHead: MessagePosition.later(state.serverHead, chat?.head_message_id ?? null) }
  }

  async saveSyncState({ accountId, peerId }: Conversation, state: ConversationSyncState): Promise<void> {
    await this.records.put(accountId, coverageKey(peerId), state)
  }

  /** Returns the state as it was saved last, or an empty one if there is none for this database. */
  async savedState(conversation: Conversation, namespace: string): Promise<ConversationSyncState> {
    const stored = await this.stored(conversation)
    return stored?.namespace === namespace ? stored : emptySyncState(namespace)
  }

  private stored({ accountId, peerId }: Conversation): Promise<ConversationSyncState | null> {
    return this.records.get(accountId, coverageKey(peerId), readConversationSyncState)
  }
}
