import { anyText, integer, type JsonReader, object, text } from '@/core/json/json_reader'
import type { Conversation } from '@/domain/chat/chats/conversation'
import { readMessageType } from '@/domain/chat/messages/message_type'
import { parseReceivedPayload } from '@/domain/chat/messages/payload_message'
import { createPrivateMessage, type PrivateMessage } from '@/domain/chat/messages/private_message'
import {
  parseReplyStub,
  type ReplyMessageStub,
  readReplyStub,
} from '@/domain/chat/messages/reply_message_stub'

/** A message as the chat service keeps it: in pages of a history and among what waited for this device. */
export interface SyncPrivateMessages {
  readonly messageId: string
  readonly workspaceId: string | null
  readonly senderUserId: string
  readonly receiverUserId: string | null
  /** The name of a `MessageType`. */
  readonly type: string
  /** The payload as JSON. */
  readonly value: string
  readonly dateTime: number
  /** The name that the sending device gave it. */
  readonly clientKey: string | null
  readonly seenDateTime: number | null
  readonly revision: number
  readonly editedAt: number | null
  readonly replyStub: ReplyMessageStub | null
}

export const readSyncPrivateMessage: JsonReader<SyncPrivateMessages> = object((field) => ({
  messageId: field('messageId', text),
  workspaceId: field('workspaceId', text, null),
  senderUserId: field('senderUserId', text),
  receiverUserId: field('receiverUserId', text, null),
  type: field('type', text),
  value: field('value', text),
  dateTime: field('dateTime', integer),
  clientKey: field('clientKey', anyText, null) ?? field('key', anyText, null),
  seenDateTime: field('seenDateTime', integer, null),
  revision: field('revision', integer, 0),
  editedAt: field('editedAt', integer, null),
  replyStub: field('replyStub', readAnyReplyStub, null) ?? field('replyToMessage', readAnyReplyStub, null),
}))

/** The account's copy of a message in its conversation with the peer. */
export function toPrivateMessage(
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
    type: readMessageType(message.type),
    payload: parseReceivedPayload(message.value),
    sentAt: message.dateTime,
    seenAt,
    status: seenAt === null ? 'sentSuccess' : 'seen',
    revision: message.revision,
    editedAt: message.editedAt,
    replyStub: message.replyStub,
  })
}

/** A quote comes as an object or as its JSON; anything else is none. */
export function readAnyReplyStub(value: unknown): ReplyMessageStub | null {
  if (typeof value === 'string') return value.trim() === '' ? null : parseReplyStub(value)
  return typeof value === 'object' && value !== null && !Array.isArray(value) ? readReplyStub(value) : null
}
