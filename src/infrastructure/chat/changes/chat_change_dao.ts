import { list, text } from '@/core/json/json_reader'
import type { ConversationChange, MessageChange, MessageEdit } from '@/domain/chat/chats/chat_change'
import type { Conversation } from '@/domain/chat/chats/conversation'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import { AccountRecords } from '@/infrastructure/account/account_records'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import { ChatControlDao } from '../controls/chat_control_dao'
import { ConversationHeadDao } from '../controls/conversation_head_dao'
import { PendingClearingDao } from '../controls/pending_clearing_dao'
import { PendingCommandDao } from '../controls/pending_command_dao'
import { PendingEditDao } from '../controls/pending_edit_dao'
import { LocalUnreadProjection } from '../delivery/local_unread_projection'
import { MessageRemovalDao } from './message_removal_dao'

const recentChangesKey = 'chat.recentConversationChanges'
const mostRecentChanges = 1000

/** Applies changes that the server reports. It sends them live and again in later replays, in any order. */
export class ChatChangeDao {
  private readonly records: AccountRecords
  private readonly controls: ChatControlDao
  private readonly heads: ConversationHeadDao
  private readonly removals: MessageRemovalDao
  private readonly commands: PendingCommandDao
  private readonly edits: PendingEditDao

  constructor(private readonly database: AppDatabase) {
    this.records = new AccountRecords(database)
    this.controls = new ChatControlDao(database)
    this.heads = new ConversationHeadDao(database)
    this.removals = new MessageRemovalDao(database)
    this.commands = new PendingCommandDao(database)
    this.edits = new PendingEditDao(database)
  }

  async applyMessageChanges(
    conversation: Conversation,
    changes: readonly MessageChange[],
    now: number,
  ): Promise<void> {
    for (const change of changes) {
      const { action, messageId } = change
      if (action === 'delete') {
        await this.removals.deleteMessage(conversation, messageId)
        await this.commands.settleDeletion(conversation, messageId)
      }
      if (action === 'edit') await this.edit(conversation, change, now)
    }
    const changed = changes.filter(({ action }) => action !== 'void').map(({ messageId }) => messageId)
    await this.removals.dropQuotes(conversation, changed)
    await new LocalUnreadProjection(this.database).refresh(conversation, now)
  }

  /** Skips changes that were applied before, and returns the others. */
  async applyConversationChanges(
    accountId: string,
    changes: readonly ConversationChange[],
    now: number,
  ): Promise<ConversationChange[]> {
    const known = new Set(await this.records.get(accountId, recentChangesKey, list(text)))
    const applied: ConversationChange[] = []
    for (const change of changes) {
      if (known.has(change.eventId)) continue
      known.add(change.eventId)
      await this.applyConversationChange(accountId, change, now)
      applied.push(change)
    }
    if (applied.length > 0) {
      await this.records.put(accountId, recentChangesKey, newestOf(known))
    }
    return applied
  }

  /**
   * Returns the id of the newest change that the server has replayed: to messages with this peer or, without a peer, to
   * whole conversations.
   */
  async cursor(accountId: string, peerId = ''): Promise<string | null> {
    const cursor = await this.database.first<{ event_id: string }>(
      'SELECT event_id FROM chat_change_cursor WHERE account_id=? AND scope=?',
      [accountId, peerId],
    )
    return cursor?.event_id ?? null
  }

  /** Never moves the cursor back. */
  async advanceCursor(accountId: string, eventId: string, peerId = ''): Promise<void> {
    await this.database.run(
      `INSERT INTO chat_change_cursor(account_id,scope,event_id,order_key) VALUES(?,?,?,?)
       ON CONFLICT(account_id,scope) DO UPDATE SET event_id=excluded.event_id,order_key=excluded.order_key
       WHERE excluded.order_key>chat_change_cursor.order_key`,
      [accountId, peerId, eventId, MessagePosition.key(eventId)],
    )
  }

  private async edit(conversation: Conversation, edit: MessageEdit, now: number): Promise<void> {
    const { messageId, messageRevision, value, editedAt } = edit
    if (await this.controls.hidden(conversation, messageId)) return
    const { accountId, peerId } = conversation
    // A message that is not timed also accepts an edit with the revision that it has already, because its stored text
    // may be the user's own unconfirmed edit.
    await this.database.run(
      `UPDATE private_messages SET value=?4,revision=?5,edited_at=?6
       WHERE user_account_id=?1 AND message_id=?3
         AND ((sender_id=?1 AND receiver_id=?2) OR (sender_id=?2 AND receiver_id=?1))
         AND (revision<?5 OR (revision=?5 AND COALESCE(ttl_seconds,0)<=0))
         AND (expires_at IS NULL OR expires_at>?7)`,
      [accountId, peerId, messageId, value, messageRevision, editedAt, now],
    )
    await this.edits.goOnFrom(conversation, edit)
  }

  private async applyConversationChange(
    accountId: string,
    { action, boundary, peerUserId: peerId }: ConversationChange,
    now: number,
  ): Promise<void> {
    const conversation = { accountId, peerId }
    await this.removals.clearHistory(conversation, boundary, { keepMarker: action === 'clear', now })
    await new PendingClearingDao(this.database).settleCleared(conversation, { action, boundary })
    if (action === 'clear') return
    const newest = await this.heads.latestKnownMessageId(conversation)
    if (newest !== null && MessagePosition.compare(newest, boundary) > 0) return
    // Keeps the chat if a message still waits to be sent, because that message begins the conversation anew.
    await this.database.run(
      `DELETE FROM chats WHERE user_account_id=?1 AND peer_id=?2 AND NOT EXISTS (
         SELECT 1 FROM private_messages WHERE user_account_id=?1 AND sender_id=?1 AND receiver_id=?2)`,
      [accountId, peerId],
    )
  }
}

/** Returns the ids of the changes to be remembered, the newest first. */
function newestOf(eventIds: Iterable<string>): string[] {
  return Array.from(eventIds, (id) => ({ id, key: MessagePosition.key(id) }))
    .sort((a, b) => MessagePosition.compareKeys(b.key, a.key))
    .slice(0, mostRecentChanges)
    .map(({ id }) => id)
}
