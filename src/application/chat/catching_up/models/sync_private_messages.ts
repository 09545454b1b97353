import { anyText, integer, type JsonReader, list, object, orNull, text } from '@/core/json/json_reader'
import type { Conversation } from '@/domain/chat/chats/conversation'
import { type MessageType, readMessageType } from '@/domain/chat/messages/message_type'
import { type PayloadMessage, parseReceivedPayload } from '@/domain/chat/messages/payload_message'
import { createPrivateMessage, type PrivateMessage } from '@/domain/chat/messages/private_message'
import {
  parseReplyStub,
  type ReplyMessageStub,
  readReplyStub,
} from '@/domain/chat/messages/reply_message_stub'

/** A message as the chat service sends it: in pages of the history, and when it has waited for this device. */
export interface SyncPrivateMessages {
  readonly messageId: string
  readonly workspaceId: string | null
  readonly senderUserId: string
  readonly receiverUserId: string | null
  readonly type: MessageType
  readonly payload: PayloadMessage
  readonly dateTime: number
  /** The id that the sending device gave the message. */
  readonly clientKey: string | null
  readonly seenDateTime: number | null
  readonly revision: number
  readonly editedAt: number | null
  readonly replyStub: ReplyMessageStub | null
}

const readRecord: JsonReader<SyncPrivateMessages> = object((field, json) => ({
  messageId: field('messageId', text),
  workspaceId: field('workspaceId', text, null),
  senderUserId: field('senderUserId', text),
  receiverUserId: field('receiverUserId', text, null),
  type: readMessageType(json.type),
  payload: parseReceivedPayload(json.value),
  dateTime: field('dateTime', integer),
  clientKey: field('clientKey', anyText, null) ?? field('key', anyText, null),
  seenDateTime: field('seenDateTime', integer, null),
  revision: field('revision', integer, 0),
  editedAt: field('editedAt', integer, null),
  replyStub: field('replyStub', readAnyReplyStub, null) ?? field('replyToMessage', readAnyReplyStub, null),
}))

/**
 * Reads each message of a page by itself. Content that the sender may have damaged is shown as unreadable. A record
 * with other invalid members, such as the sender, becomes null.
 */
export const readSyncPrivateMessages: JsonReader<(SyncPrivateMessages | null)[]> = list(orNull(readRecord))

/** Converts a message of the service into the one that this device stores for the account. */
export function fromSyncedMessage(
  { accountId, peerId }: Conversation,
  message: SyncPrivateMessages,
): PrivateMessage {
  const { senderUserId: senderId, seenDateTime: seenAt } = message
  return createPrivateMessage({
    userAccountId: accountId,
    messageId: message.messageId,
    workspaceId: message.workspaceId,
    clientKey: message.clientKey,
    senderId,
    receiverId: message.receiverUserId ?? (senderId === accountId ? peerId : accountId),
    type: message.type,
    payload: message.payload,
    sentAt: message.dateTime,
    seenAt,
    status: seenAt === null ? 'sentSuccess' : 'seen',
    revision: message.revision,
    editedAt: message.editedAt,
    replyStub: message.replyStub,
  })
}

/**
 * Reads a quote, which comes as an object or as JSON text. Returns null if there is none. Damaged JSON becomes an
 * unreadable quote.
 */
export function readAnyReplyStub(value: unknown): ReplyMessageStub | null {
  if (typeof value === 'string') return value.trim() === '' ? null : parseReplyStub(value)
  return typeof value === 'object' && value !== null && !Array.isArray(value) ? readReplyStub(value) : null
}
