import type { DecryptedMessageResult } from '@/application/chat/encryption/decrypt_message_list_use_case'
import type { PayloadMessage } from '@/domain/chat/messages/payload_message'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import type { ReplyMessageStub } from '@/domain/chat/messages/reply_message_stub'
import type { DecryptionStatus } from '@/domain/keys/envelope_opener'
import { type MediaMessage, parseMediaMessage } from '@/domain/media/media_message'

/**
 * A message as the chat shows it, with its text opened. Whatever changes in it makes a new object of it and leaves
 * those of all other messages alone: a bubble needs to render again only for another object.
 */
export interface PrivateMessageViewModel
  extends Omit<PrivateMessage, 'id' | 'clientKey' | 'replyStub' | 'isDeleted'> {
  /** Names the message on this device, from the moment it is written. */
  readonly localId: number
  readonly isMine: boolean
  /** Whether the content of `payload` could be opened; if not, the bubble says so. */
  readonly decryptionStatus: DecryptionStatus
  /** Describes the file of a picture, a video or a voice: enough to draw its frame before anything else is known. */
  readonly media: MediaMessage | null
  /** The message that it answers; null also when that one must not be shown any more. */
  readonly repliedMessage: ReplyMessageViewModel | null
  /** A timed picture, video or voice that nobody has opened yet: a touch does, with `RevealTimedFileMessageEvent`. */
  readonly isCovered: boolean
}

/** The quote of another message. */
export interface ReplyMessageViewModel
  extends Pick<PrivateMessageViewModel, 'senderId' | 'isMine' | 'type' | 'decryptionStatus'> {
  /** The server's id. */
  readonly messageId: string
  readonly payload: PayloadMessage
}

/**
 * `isRevealed`: the user has opened this own timed file. `quoted`: the message that it answers, when that is a timed
 * one, which a reply never holds a copy of.
 */
export function toPrivateMessageViewModel(
  { message, status, quoteStatus }: DecryptedMessageResult,
  {
    isRevealed = false,
    quoted = null,
  }: { isRevealed?: boolean; quoted?: DecryptedMessageResult | null } = {},
): PrivateMessageViewModel {
  const { id, clientKey, replyStub, isDeleted, ...shown } = message
  const { type, payload, senderId, userAccountId } = message
  const isMine = senderId === userAccountId
  const media = status === 'success' ? parseMediaMessage(payload.content, type) : null
  return {
    ...shown,
    localId: id ?? -1,
    isMine,
    decryptionStatus: status === 'success' && type !== 'text' && !media ? 'corrupted' : status,
    media,
    repliedMessage: replyStub && quoteOf(replyStub, { message, quoteStatus, quoted }),
    isCovered: isTimedFile(message) && (isMine ? !isRevealed : message.seenAt === null),
  }
}

/** Whether it is the timed message that a reply names: what a peer's reply names need not be what it says. */
export function isQuotedBy(
  stub: ReplyMessageStub,
  reply: PrivateMessage,
  candidate: PrivateMessage,
): boolean {
  return (
    stub.value === null &&
    (candidate.ttlSeconds ?? 0) > 0 &&
    candidate.messageId === stub.messageId &&
    candidate.senderId === stub.senderId &&
    candidate.type === stub.messageType &&
    candidate.workspaceId === reply.workspaceId
  )
}

function quoteOf(
  stub: ReplyMessageStub,
  {
    message,
    quoteStatus,
    quoted,
  }: { message: PrivateMessage; quoteStatus: DecryptionStatus; quoted: DecryptedMessageResult | null },
): ReplyMessageViewModel | null {
  const { messageId, senderId, messageType: type } = stub
  const payload = stub.value ?? quoted?.message.payload
  if (!payload) return null
  const isMine = senderId === message.userAccountId
  return {
    messageId,
    senderId,
    isMine,
    type,
    payload,
    decryptionStatus: stub.value ? quoteStatus : 'success',
  }
}

function isTimedFile({ type, ttlSeconds, messageId }: PrivateMessage): boolean {
  return type !== 'text' && (ttlSeconds ?? 0) > 0 && messageId !== null
}
