import { FormatException } from '@/core/exceptions/format_exception'
import type { Chat } from '@/domain/chat/chats/chat'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import { messageStatusFromValue, messageStatusValues } from '@/domain/chat/messages/message_status'
import type { ChatRow, NewChat } from '@/infrastructure/database/tables/chats'

/** The stored `type` of the only kind of conversation so far. */
const privateMessage = 0

/**
 * Never throws: a damaged row becomes a chat without a preview, so that the list can still be shown. The next change to
 * the conversation repairs the row. `onDamage` gets the error.
 */
export function toChat(row: ChatRow, onDamage: (reason: unknown) => void = () => {}): Chat {
  const chat: Chat = {
    userAccountId: row.user_account_id,
    peerId: row.peer_id,
    type: 'privateMessage',
    typeLocalId: row.type_local_id,
    lastMessageId: row.last_message_id,
    headMessageId: row.head_message_id,
    previewRevision: row.preview_revision,
    projectionVersion: row.projection_version,
    latestIncomingMessageId: row.latest_incoming_message_id,
    deliveredThroughMessageId: row.delivered_through_message_id,
    hasPendingDelivery: row.has_pending_delivery === 1,
    historySyncNeeded: row.history_sync_needed === 1,
    historyRecoveryNeeded: false,
    lastMessage: '',
    lastMessageStatus: 'sentSuccess',
    name: row.name,
    lastMessageTime: 0,
    unreadMessageCount: row.unread_message_count,
  }
  try {
    if (row.type !== privateMessage) throw new FormatException('The chat is of an unknown type')
    if (!Number.isSafeInteger(row.last_message_time_millis)) {
      throw new FormatException('The time of the chat is out of range')
    }
    return {
      ...chat,
      lastMessage: row.last_message,
      lastMessageStatus: messageStatusFromValue(row.last_message_status),
      lastMessageTime: row.last_message_time_millis,
    }
  } catch (error) {
    onDamage(error)
    return chat
  }
}

export function toChatRow(chat: Chat): Required<NewChat> {
  const shownId = chat.lastMessageId ?? chat.headMessageId
  return {
    user_account_id: chat.userAccountId,
    peer_id: chat.peerId,
    type: privateMessage,
    type_local_id: chat.typeLocalId,
    last_message_id: chat.lastMessageId,
    head_message_id: chat.headMessageId,
    head_order_key: shownId === null ? null : MessagePosition.key(shownId),
    preview_revision: chat.previewRevision,
    projection_version: chat.projectionVersion,
    latest_incoming_message_id: chat.latestIncomingMessageId,
    delivered_through_message_id: chat.deliveredThroughMessageId,
    has_pending_delivery: chat.hasPendingDelivery,
    history_sync_needed: chat.historySyncNeeded,
    last_message: chat.lastMessage,
    last_message_status: messageStatusValues[chat.lastMessageStatus],
    name: chat.name,
    last_message_time_millis: chat.lastMessageTime,
    unread_message_count: chat.unreadMessageCount,
  }
}
