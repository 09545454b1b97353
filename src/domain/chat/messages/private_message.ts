import type { Conversation } from '../chats/conversation'
import type { MessageStatus } from './message_status'
import type { MessageType } from './message_type'
import type { PayloadMessage } from './payload_message'
import type { ReplyMessageStub } from './reply_message_stub'
import { receiverDeadline } from './timed_message_expiration'

/** A message between an account of this device and a peer. Times are milliseconds since the epoch. */
export interface PrivateMessage {
  /** The local id; null until it is stored. */
  readonly id: number | null
  /** The account whose copy of the message this is. */
  readonly userAccountId: string
  /**
   * The server's id, by which messages are put in order; null for an own message that the server has not confirmed yet.
   */
  readonly messageId: string | null
  /** The workspace in which the message was sent. */
  readonly workspaceId: string | null
  /**
   * For a message from the history: the id of the sending device's database, and the message's local id there. Never
   * stored.
   */
  readonly clientKey: string | null
  readonly senderId: string
  readonly receiverId: string
  readonly type: MessageType
  readonly payload: PayloadMessage
  readonly sentAt: number
  /** How many seconds the message exists after the receiver has seen it; null for a message that does not expire. */
  readonly ttlSeconds: number | null
  readonly expiresAt: number | null
  readonly status: MessageStatus
  /** Whether the file of an own message has arrived, while the message itself is not confirmed yet. */
  readonly isFileSent: boolean
  readonly seenAt: number | null
  readonly replyStub: ReplyMessageStub | null
  /** How often the message was edited. */
  readonly revision: number
  readonly editedAt: number | null
  readonly isDeleted: boolean
}

type Required =
  'userAccountId' | 'messageId' | 'senderId' | 'receiverId' | 'type' | 'payload' | 'sentAt' | 'status'

/**
 * Takes the lifetime of a timed message from its payload, and calculates `expiresAt` from `seenAt`, unless they are
 * given.
 */
export function createPrivateMessage(
  message: Pick<PrivateMessage, Required> & Partial<PrivateMessage>,
): PrivateMessage {
  const ttlSeconds = message.ttlSeconds ?? message.payload.ttlSeconds
  const expires = message.seenAt && ttlSeconds && ttlSeconds > 0
  return {
    id: null,
    workspaceId: null,
    clientKey: null,
    isFileSent: false,
    seenAt: null,
    replyStub: null,
    revision: 0,
    editedAt: null,
    isDeleted: false,
    ...message,
    ttlSeconds,
    expiresAt: message.expiresAt ?? (expires ? receiverDeadline(message.seenAt, ttlSeconds) : null),
  }
}

/** If the message was seen at another time, it also expires at another time. */
export function changePrivateMessage(
  message: PrivateMessage,
  changes: Partial<
    Pick<PrivateMessage, 'isDeleted' | 'messageId' | 'payload' | 'replyStub' | 'seenAt' | 'sentAt' | 'status'>
  >,
): PrivateMessage {
  const isSeenAnew = (changes.seenAt ?? message.seenAt) !== message.seenAt
  return createPrivateMessage({ ...message, ...changes, expiresAt: isSeenAnew ? null : message.expiresAt })
}

export function conversationOf({
  userAccountId: accountId,
  senderId,
  receiverId,
}: PrivateMessage): Conversation {
  return { accountId, peerId: senderId === accountId ? receiverId : senderId }
}
