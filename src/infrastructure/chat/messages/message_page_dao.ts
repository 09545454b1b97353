import type { Conversation } from '@/domain/chat/chats/conversation'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import { messageTypeValues } from '@/domain/chat/messages/message_type'
import type { MediaPageQuery, MessagePageOptions } from '@/domain/chat/messages/private_message_repository'
import { chatLastClearedAtSettingKey } from '@/domain/settings/user_setting_keys'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import type { PrivateMessageRow } from '@/infrastructure/database/tables/private_messages'
import { bytesToHex } from '@/platform/files/bytes'
import { hiddenMessageSql, messageOfRow } from '../controls/hidden_messages'
import { PrivateMessageDao } from './private_message_dao'

/**
 * Reads messages for the screens, without those that were deleted or cleared or have expired, whose rows may still
 * exist. Reading a page takes the same time anywhere in a long conversation.
 */
export class MessagePageDao {
  private readonly messages: PrivateMessageDao

  constructor(private readonly database: AppDatabase) {
    this.messages = new PrivateMessageDao(database)
  }

  async getMessages(
    conversation: Conversation,
    now: number,
    { beforeLocalId = null, clearedAfterMillis = null }: MessagePageOptions = {},
  ): Promise<PrivateMessageRow[]> {
    const { accountId, peerId } = conversation
    const values = [accountId, peerId, now, clearedAfterMillis]
    if (beforeLocalId === null)
      return this.database.all(`${conversationBy('server_order_key')} LIMIT 30`, values)
    const position = await this.positionIn(conversation, beforeLocalId)
    return this.database.all(
      `${conversationBy('server_order_key', `AND ${isBefore('server_order_key')}`)} LIMIT 30`,
      [...values, position, beforeLocalId],
    )
  }

  getLatestMessageForChat(
    { accountId, peerId }: Conversation,
    now: number,
  ): Promise<PrivateMessageRow | null> {
    return this.database.first(`${conversationBy('server_order_key')} LIMIT 1`, [
      accountId,
      peerId,
      now,
      null,
    ])
  }

  getMediaMessages(query: MediaPageQuery, now: number): Promise<PrivateMessageRow[]> {
    const { accountId, peerId = null, type, before = null, clearedAfterMillis = null } = query
    // `type<>0` is redundant, but without it SQLite would not use the indexes of media, which contain only such rows.
    const isWanted = `AND type<>0 AND type=${messageTypeValues[type]} ${before ? `AND ${isBefore('sent_at')}` : ''}`
    const messages =
      peerId === null
        ? `${visibleMessages} ${isWanted} ORDER BY sent_at DESC,id DESC`
        : conversationBy('sent_at', isWanted)
    const values = [accountId, peerId, now, clearedAfterMillis, ...(before ? [before.sentAt, before.id] : [])]
    return this.database.all(`${messages} LIMIT 24`, values)
  }

  /** Returns the messages that are quoted by replies in the conversation, as far as they can still be shown. */
  getReplyTargets(
    { accountId, peerId }: Conversation,
    messageIds: Iterable<string>,
    now: number,
  ): Promise<PrivateMessageRow[]> {
    return this.database.all(
      `${visibleMessages} AND message_id IN (SELECT value FROM json_each(?5))
         AND ?2 IN (sender_id,receiver_id)
         AND sent_at>=COALESCE((SELECT CAST(value AS INTEGER) FROM user_settings
           WHERE user_account_id=?1 AND setting_key=?6),0)
       ORDER BY message_id`,
      [accountId, peerId, now, null, JSON.stringify([...messageIds]), chatLastClearedAtSettingKey(peerId)],
    )
  }

  /** Returns which of the messages were deleted or cleared, or have expired, even if they were never stored here. */
  async getGone(
    conversation: Conversation,
    messageIds: Iterable<string>,
    now: number,
  ): Promise<ReadonlySet<string>> {
    const { accountId, peerId } = conversation
    const wanted = [...messageIds].map((id) => {
      const key = MessagePosition.keyOrNull(id)
      return { id, key: key && bytesToHex(key) }
    })
    const isHidden = hiddenMessageSql({
      account: '?1',
      peer: '?2',
      messageId: 'wanted.id',
      orderKey: 'wanted.key',
    })
    const hidden = await this.database.all<{ id: string }>(
      `SELECT id FROM (SELECT value->>'$.id' AS id,unhex(value->>'$.key') AS key FROM json_each(?3)) wanted
       WHERE ${isHidden}
         OR EXISTS (SELECT 1 FROM private_messages WHERE user_account_id=?1 AND message_id=wanted.id AND expires_at<=?4)`,
      [accountId, peerId, JSON.stringify(wanted), now],
    )
    return new Set(hidden.map(({ id }) => id))
  }

  getVisible(
    { accountId, peerId }: Conversation,
    localIds: Iterable<number>,
    now: number,
  ): Promise<PrivateMessageRow[]> {
    return this.database.all(
      `${visibleMessages} AND id IN (SELECT value FROM json_each(?5))
         AND (sender_id,receiver_id) IN (VALUES(?1,?2),(?2,?1))`,
      [accountId, peerId, now, null, JSON.stringify([...localIds])],
    )
  }

  private async positionIn({ accountId, peerId }: Conversation, localId: number): Promise<Uint8Array> {
    const message = await this.messages.findByLocalId(localId)
    const sides = [message?.sender_id, message?.receiver_id]
    if (message?.user_account_id !== accountId || !sides.includes(accountId) || !sides.includes(peerId)) {
      throw new Error('Wrong message cursor conversation')
    }
    return message.server_order_key ?? MessagePosition.provisional(message.sent_at)
  }
}

/** Selects the messages that the account ?1 can see at the time ?3, without those that were sent before ?4. */
const visibleMessages = `
  SELECT * FROM private_messages
  WHERE user_account_id=?1 AND (expires_at IS NULL OR expires_at>?3) AND (?4 IS NULL OR sent_at>=?4)
    AND NOT ${hiddenMessageSql({ ...messageOfRow, timed: 'private_messages.ttl_seconds>0' })}`

/**
 * Selects the messages between ?1 and ?2, the newest first. Each direction is read in the order of its index, so SQLite
 * merges both without sorting, and stops at the limit.
 */
function conversationBy(order: 'server_order_key' | 'sent_at', condition = ''): string {
  const direction = (sender: string, receiver: string) =>
    `${visibleMessages} AND sender_id=${sender} AND receiver_id=${receiver} ${condition}`
  return `${direction('?1', '?2')} UNION ALL ${direction('?2', '?1')} ORDER BY ${order} DESC,id DESC`
}

/**
 * Selects what is older than the message with the id ?6, whose position or time is ?5. `<=` lets SQLite jump to the
 * right place in the index.
 */
function isBefore(order: 'server_order_key' | 'sent_at'): string {
  return `${order}<=?5 AND (${order}<?5 OR id<?6)`
}
