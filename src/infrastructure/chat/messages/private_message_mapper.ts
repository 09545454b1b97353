import { FormatException } from '@/core/exceptions/format_exception'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import {
  fileArrivedValue,
  messageStatusFromValue,
  messageStatusValues,
} from '@/domain/chat/messages/message_status'
import { messageTypeFromValue, messageTypeValues } from '@/domain/chat/messages/message_type'
import { parsePayload, payloadToJsonText, unreadablePayload } from '@/domain/chat/messages/payload_message'
import { createPrivateMessage, type PrivateMessage } from '@/domain/chat/messages/private_message'
import { parseReplyStub, replyStubToJson } from '@/domain/chat/messages/reply_message_stub'
import { latestTime } from '@/domain/chat/messages/timed_message_expiration'
import type { NewPrivateMessage, PrivateMessageRow } from '@/infrastructure/database/tables/private_messages'

/** A damaged row becomes an unreadable message, so that the others can still be shown. `onDamage` gets the error. */
export function toPrivateMessage(
  row: PrivateMessageRow,
  onDamage: (reason: unknown) => void = () => {},
): PrivateMessage {
  const common = {
    id: row.id,
    userAccountId: row.user_account_id,
    messageId: row.message_id,
    workspaceId: row.workspace_id,
    senderId: row.sender_id,
    receiverId: row.receiver_id,
  }
  try {
    return createPrivateMessage({
      ...common,
      type: messageTypeFromValue(row.type),
      payload: parsePayload(row.value),
      sentAt: checked(row.sent_at),
      ttlSeconds: checked(row.ttl_seconds),
      expiresAt: checked(row.expires_at),
      status: messageStatusFromValue(row.status),
      isFileSent: row.status === fileArrivedValue || row.status === messageStatusValues.sentToServer,
      seenAt: checked(row.seen_at),
      replyStub: row.reply_stub ? parseReplyStub(row.reply_stub) : null,
      revision: checked(row.revision),
      editedAt: checked(row.edited_at),
    })
  } catch (error) {
    onDamage(error)
    return createPrivateMessage({
      ...common,
      type: 'text',
      payload: unreadablePayload,
      sentAt: isSound(row.sent_at) ? row.sent_at : 0,
      status: 'sentSuccess',
    })
  }
}

/** Returns the columns to insert or update, except for the local id and the times of delivery and of sent receipts. */
export function toPrivateMessageRow(message: PrivateMessage): NewPrivateMessage {
  return {
    server_order_key:
      message.messageId === null
        ? MessagePosition.provisional(message.sentAt)
        : MessagePosition.keyOrNull(message.messageId),
    user_account_id: message.userAccountId,
    message_id: message.messageId,
    workspace_id: message.workspaceId,
    sender_id: message.senderId,
    receiver_id: message.receiverId,
    type: messageTypeValues[message.type],
    value: payloadToJsonText(message.payload),
    sent_at: message.sentAt,
    ttl_seconds: message.ttlSeconds,
    expires_at: message.expiresAt,
    status: messageStatusValues[message.status],
    seen_at: message.seenAt,
    reply_stub: message.replyStub && JSON.stringify(replyStubToJson(message.replyStub)),
    revision: message.revision,
    edited_at: message.editedAt,
  }
}

/** Throws for a number that no date can hold. Such a number can come from a peer, and is stored as it was sent. */
function checked<T extends number | null>(value: T): T {
  if (value !== null && !isSound(value)) throw new FormatException('A number of the message is out of range')
  return value
}

function isSound(value: unknown): boolean {
  return typeof value === 'number' && Number.isInteger(value) && Math.abs(value) <= latestTime
}
