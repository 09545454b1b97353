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
  /** A timed picture, video or voice that nobody has opened yet: a touch does, with `reveal`. */
  readonly isCovered: boolean
}

/** The quote of another message. */
export interface ReplyMessageViewModel
  extends Pick<PrivateMessageViewModel, 'isMine' | 'type' | 'decryptionStatus'> {
  /** Null when nobody but the one who quotes says whose words these are. */
  readonly senderId: string | null
  /** The server's id. */
  readonly messageId: string
  readonly payload: PayloadMessage
}

/** What is known here of a message that another one answers. */
export type QuotedMessage = DecryptedMessageResult | 'gone'

/** `isRevealed`: the user has opened this own timed file. `quoted`: null when this device has never had the message. */
export function toPrivateMessageViewModel(
  { message, status, quoteStatus }: DecryptedMessageResult,
  { isRevealed = false, quoted = null }: { isRevealed?: boolean; quoted?: QuotedMessage | null } = {},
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

function quoteOf(
  stub: ReplyMessageStub,
  {
    message,
    quoteStatus,
    quoted,
  }: { message: PrivateMessage; quoteStatus: DecryptionStatus; quoted: QuotedMessage | null },
): ReplyMessageViewModel | null {
  const { messageId } = stub
  const { userAccountId } = message
  if (quoted === 'gone') return null
  if (quoted) {
    const { senderId, type, payload } = quoted.message
    const isMine = senderId === userAccountId
    return { messageId, senderId, isMine, type, payload, decryptionStatus: quoted.status }
  }
  // The copy comes from whoever has written the reply, and anybody could put words into another's mouth.
  if (!stub.value) return null
  const isVouchedFor = message.senderId === userAccountId || message.senderId === stub.senderId
  return {
    messageId,
    senderId: isVouchedFor ? stub.senderId : null,
    isMine: isVouchedFor && stub.senderId === userAccountId,
    type: stub.messageType,
    payload: stub.value,
    decryptionStatus: quoteStatus,
  }
}

function isTimedFile({ type, ttlSeconds, messageId }: PrivateMessage): boolean {
  return type !== 'text' && (ttlSeconds ?? 0) > 0 && messageId !== null
}
