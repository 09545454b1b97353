import { FormatException } from '@/core/exceptions/format_exception'
import type { Chat } from '@/domain/chat/chats/chat'
import { decodeMessagePreview } from '@/domain/chat/messages/message_preview'
import type { MessageType } from '@/domain/chat/messages/message_type'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import type { DecryptionStatus } from '@/domain/keys/envelope_opener'
import type { DecryptMessageListUseCase } from '../encryption/decrypt_message_list_use_case'

/** What the newest message of a chat says. */
export interface LastMessagePreview {
  readonly type: MessageType
  /** Whether the account itself has written the message. */
  readonly isMine: boolean
  /** Empty for a file, and for a text that could not be decrypted. */
  readonly text: string
  readonly status: DecryptionStatus
  /** See `DecryptedMessageResult`. */
  readonly lacksKey?: boolean
}

/** Decrypts the last messages that chats store as their previews. */
export class GetDecryptedLastMessagePreviewUseCase {
  constructor(private readonly decrypt: Pick<DecryptMessageListUseCase, 'call'>) {}

  /**
   * Returns the previews in the order of the chats, with null for a chat that has none, or a damaged one. `localOnly`:
   * does not ask the service for missing keys.
   */
  async call(
    chats: readonly Pick<Chat, 'userAccountId' | 'peerId' | 'lastMessage'>[],
    options?: { localOnly?: boolean },
  ): Promise<(LastMessagePreview | null)[]> {
    const messages = chats.map(messageOf)
    const texts = messages.filter((message) => message !== null).filter(({ type }) => type === 'text')
    const opened = await this.decrypt.call(texts, options)
    const results = new Map(texts.map((message, index) => [message, opened[index]]))
    return messages.map((message) => {
      if (!message) return null
      const { type, senderId, userAccountId } = message
      const result = results.get(message)
      return {
        type,
        isMine: senderId === userAccountId,
        text: result?.status === 'success' ? result.message.payload.content.trim() : '',
        status: type === 'text' ? (result?.status ?? 'failed') : 'success',
        lacksKey: result?.lacksKey,
      }
    })
  }
}

function messageOf({
  userAccountId: accountId,
  peerId,
  lastMessage,
}: Pick<Chat, 'userAccountId' | 'peerId' | 'lastMessage'>): PrivateMessage | null {
  try {
    return decodeMessagePreview({ accountId, peerId }, lastMessage)
  } catch (error) {
    // The chat has one of `chatPreviewMarkers` instead of a message, or the preview is damaged.
    if (error instanceof FormatException) return null
    throw error
  }
}
