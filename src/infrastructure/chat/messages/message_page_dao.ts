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
 * What the screens show: nothing that was deleted, was cleared or has expired, though its row may still exist. A page
 * costs the same wherever it stands and however long the conversation is.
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
    // The first comparison says nothing new, but shows SQLite that the indexes of media hold all that is asked for.
    const isWanted = `AND type<>0 AND type=${messageTypeValues[type]} ${before ? `AND ${isBefore('sent_at')}` : ''}`
    const messages =
      peerId === null
        ? `${visibleMessages} ${isWanted} ORDER BY sent_at DESC,id DESC`
        : conversationBy('sent_at', isWanted)
    const values = [accountId, peerId, now, clearedAfterMillis, ...(before ? [before.sentAt, before.id] : [])]
    return this.database.all(`${messages} LIMIT 24`, values)
  }

  /** The messages that replies of the conversation quote. */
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

  /** Also those that were never stored here. */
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

/** For the account ?1 at the time ?3, without what was sent before ?4. */
const visibleMessages = `
  SELECT * FROM private_messages
  WHERE user_account_id=?1 AND (expires_at IS NULL OR expires_at>?3) AND (?4 IS NULL OR sent_at>=?4)
    AND NOT ${hiddenMessageSql({ ...messageOfRow, timed: 'private_messages.ttl_seconds>0' })}`

/**
 * What ?1 and ?2 wrote each other, newest first. Each direction comes in the order of its index, so SQLite merges both
 * without sorting and stops at the limit.
 */
function conversationBy(order: 'server_order_key' | 'sent_at', condition = ''): string {
  const direction = (sender: string, receiver: string) =>
    `${visibleMessages} AND sender_id=${sender} AND receiver_id=${receiver} ${condition}`
  return `${direction('?1', '?2')} UNION ALL ${direction('?2', '?1')} ORDER BY ${order} DESC,id DESC`
}

/** Behind the message ?6 at ?5. The first comparison leads there; the alternatives alone would read all up to it. */
function isBefore(order: 'server_order_key' | 'sent_at'): string {
  return `${order}<=?5 AND (${order}<?5 OR id<?6)`
}
