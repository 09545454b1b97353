import type { Conversation } from '@/domain/chat/chats/conversation'
import type { ConversationSyncState } from '@/domain/chat/history/conversation_sync_state'
import type { RecoveryEvidence } from '@/domain/chat/history/history_page'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import type { NewPrivateMessage, PrivateMessageRow } from '@/infrastructure/database/tables/private_messages'
import { defineDatabaseWork } from '@/platform/database/database_work'
import { ChatPreviewDao } from '../chats/chat_preview_dao'
import { ChatControlDao } from '../controls/chat_control_dao'
import { IncomingMessageDao } from '../messages/incoming_message_dao'
import { SendAckDao } from '../messages/send_ack_dao'
import { ConversationSyncDao } from './conversation_sync_dao'
import { HistoryCheckDao, type NewestOfPage } from './history_check_dao'
import { HistoryRecoveryDao } from './history_recovery_dao'

export interface HistoryMessage {
  readonly row: NewPrivateMessage
  /** The sending device's key for the message: the namespace of its database, a colon and the local id there. */
  readonly clientKey: string | null
}

export interface HistoryPageInput extends Conversation {
  readonly sessionId: string
  readonly messages: readonly HistoryMessage[]
  /** The sync state after this page. */
  readonly state: ConversationSyncState
  readonly evidence: RecoveryEvidence
  readonly now: number
}

/** Stores a page of the server's history, with the sync state after it. */
class HistoryPageDao {
  private readonly states: ConversationSyncDao
  private readonly recovery: HistoryRecoveryDao
  private readonly controls: ChatControlDao
  private readonly incoming: IncomingMessageDao

  constructor(private readonly database: AppDatabase) {
    this.states = new ConversationSyncDao(database)
    this.recovery = new HistoryRecoveryDao(database)
    this.controls = new ChatControlDao(database)
    this.incoming = new IncomingMessageDao(database)
  }

  /** Returns the stored messages in the order of the page, without those that were refused, such as deleted ones. */
  async reconcileHistory(page: HistoryPageInput): Promise<PrivateMessageRow[]> {
    const { accountId, peerId, sessionId, now } = page
    const state = await this.withLocalHead(page, page.state)
    const stored: PrivateMessageRow[] = []
    for (const message of page.messages) {
      refuseForeign(page, message.row)
      await this.confirmDraft(page, message)
      const saved = await this.incoming.persistIncoming(message.row, { now, fromHistory: true })
      if (saved) stored.push(saved.message)
    }
    const applied = await this.recovery.retainHistoryRecoveryEvidence(page, state, page.evidence)
    await this.states.saveSyncState(page, applied)
    const newest = newestOf(accountId, stored)
    await new HistoryCheckDao(this.database).completeHistoryCheck(page, sessionId, applied, newest)
    await new ChatPreviewDao(this.database, now).refresh({ accountId, peerId })
    return stored
  }

  /**
   * The first page that is fetched can lie in the middle of a conversation, after messages that are stored already.
   * This adds the newest of them as a range of its own. Otherwise the gap between them and the page would not be
   * noticed.
   */
  private async withLocalHead(
    conversation: Conversation,
    state: ConversationSyncState,
  ): Promise<ConversationSyncState> {
    const start = state.ranges[0]?.[0]
    const known = await this.states.savedState(conversation, state.namespace)
    if (start === undefined || state.historyExhausted || known.ranges.length > 0) return state
    const head = await this.recovery.localHistoryHead(conversation)
    if (head === null || MessagePosition.compare(head, start) >= 0) return state
    return { ...state, ranges: [[head, head], ...state.ranges], gapLower: head, gapBefore: start }
  }

  /** Confirms the draft of an own message that the history contains, in case its acknowledgement was lost. */
  private async confirmDraft(page: HistoryPageInput, { row, clientKey }: HistoryMessage): Promise<void> {
    const { accountId, peerId, state, now } = page
    const [namespace, id] = clientKey?.split(':') ?? []
    const { message_id: messageId = null, sender_id, sent_at: sentAt } = row
    const isOwnDraft = sender_id === accountId && namespace === state.namespace && /^\d+$/.test(id ?? '')
    if (!isOwnDraft || messageId === null || (await this.controls.hidden(page, messageId))) return
    const ack = { accountId, localId: Number(id), messageId, sentAt, receiverId: peerId }
    await new SendAckDao(this.database).confirmSendAck({ ...ack, clientKeyNamespace: namespace }, now)
  }
}

export const storeHistoryPage = defineDatabaseWork(
  'storeHistoryPage',
  (database: AppDatabase, page: HistoryPageInput) => new HistoryPageDao(database).reconcileHistory(page),
)

function refuseForeign({ accountId, peerId }: Conversation, message: NewPrivateMessage): void {
  const { user_account_id, sender_id, receiver_id } = message
  const isHere =
    (sender_id === accountId && receiver_id === peerId) || (sender_id === peerId && receiver_id === accountId)
  if (user_account_id !== accountId || !isHere) throw new Error('Wrong history conversation')
}

function newestOf(accountId: string, messages: readonly PrivateMessageRow[]): NewestOfPage {
  const { compareKeys } = MessagePosition
  const none = new Uint8Array()
  const sorted = messages.toSorted((a, b) =>
    compareKeys(a.server_order_key ?? none, b.server_order_key ?? none),
  )
  const latest = sorted.at(-1)
  const incoming = sorted.findLast(({ receiver_id }) => receiver_id === accountId)
  return {
    latest: latest?.message_id ?? null,
    latestRevision: latest?.revision ?? 0,
    incoming: incoming?.message_id ?? null,
  }
}
