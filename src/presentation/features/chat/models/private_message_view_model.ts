import type { DecryptedMessageResult } from '@/application/chat/encryption/decrypt_message_list_use_case'
import type { PayloadMessage } from '@/domain/chat/messages/payload_message'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import type { ReplyMessageStub } from '@/domain/chat/messages/reply_message_stub'
import type { DecryptionStatus } from '@/domain/keys/envelope_opener'
import { type MediaMessage, parseMediaMessage } from '@/domain/media/media_message'

/**
 * A message as the chat shows it, with its text decrypted. Immutable: a change replaces the object of this message
 * only, so that no other bubble renders again.
 */
export interface PrivateMessageViewModel
  extends Omit<PrivateMessage, 'id' | 'clientKey' | 'isFileSent' | 'replyStub' | 'isDeleted'> {
  /** Identifies the message on this device, also before the server has given it an id. */
  readonly localId: number
  readonly isMine: boolean
  /** Whether the content of `payload` could be opened; if not, the bubble says so. */
  readonly decryptionStatus: DecryptionStatus
  /**
   * Describes the file of a picture, video or voice: enough to draw its frame before the file is here. Null for a text,
   * and if the description cannot be read.
   */
  readonly media: MediaMessage | null
  /**
   * The quote of the message that this one answers. Also null if there is nothing to quote any more, for example
   * because the quoted message was deleted or has expired.
   */
  readonly repliedMessage: ReplyMessageViewModel | null
  /**
   * Whether it is a timed picture, video or voice that stays hidden until the user opens it. A tap opens it, with
   * `reveal`.
   */
  readonly isCovered: boolean
}

/** The quote of another message. */
export interface ReplyMessageViewModel
  extends Pick<PrivateMessageViewModel, 'isMine' | 'type' | 'decryptionStatus'> {
  /** Who wrote the quoted message; null if only the writer of the reply claims to know. */
  readonly senderId: string | null
  /** The server's id. */
  readonly messageId: string
  readonly payload: PayloadMessage
}

/** A quoted message as this device knows it. `gone` if it was deleted, cleared or has expired. */
export type QuotedMessage = DecryptedMessageResult | 'gone'

/**
 * `isRevealed`: the user has opened this own timed file. `quoted`: null if this device has never had the quoted
 * message, or cannot decrypt it.
 */
export function toPrivateMessageViewModel(
  { message, status, quoteStatus }: DecryptedMessageResult,
  { isRevealed = false, quoted = null }: { isRevealed?: boolean; quoted?: QuotedMessage | null } = {},
): PrivateMessageViewModel {
  const { id, clientKey, isFileSent, replyStub, isDeleted, ...shown } = message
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
  // `stub` comes from the writer of the reply, who could attribute invented words to somebody else.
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
