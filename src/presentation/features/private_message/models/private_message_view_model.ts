import type { MediaMessage } from '@/domain/entities/media/media_message'
import type { PayloadMessage } from '@/domain/entities/private_messages/payload_message'
import type { PrivateMessage } from '@/domain/entities/private_messages/private_message'
import type { DecryptionStatus } from '@/domain/ports/envelope_opener'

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
