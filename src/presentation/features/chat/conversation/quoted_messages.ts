import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import type { QuotedMessage } from '../models/private_message_view_model'
import type { ChatContext } from './chat_context'
import type { ChatServices } from './chat_services'

interface Quote {
  /** The local id of the quoted message; null while this device has none that can be shown. */
  localId: number | null
  /** The local ids of the messages that quote it. */
  readonly replies: Set<number>
}

/**
 * Finds the messages that replies quote. A quoted message on this device is shown as it is now, and its quote
 * disappears with it. The copy in the reply, which its writer could have invented, is shown only if this device has
 * never had the message, or cannot decrypt it. Timed messages have no copy, because it would outlive them.
 */
export class QuotedMessages {
  /** By the server's ids of the quoted messages. */
  private readonly quotes = new Map<string, Quote>()

  constructor(
    private readonly chat: Pick<ChatContext, 'conversation'>,
    private readonly services: Pick<ChatServices, 'messages' | 'decryption'>,
  ) {}

  /** Returns the quoted messages, by the local ids of the messages that quote them. */
  async find(messages: readonly PrivateMessage[]): Promise<ReadonlyMap<number, QuotedMessage>> {
    const found = new Map<number, QuotedMessage>()
    const replies = messages.filter(({ replyStub }) => replyStub?.messageId)
    if (replies.length === 0) return found
    const wanted = new Set(replies.map(({ replyStub }) => replyStub?.messageId ?? ''))
    const stored = await this.services.messages.getReplyTargets(this.chat.conversation, wanted)
    for (const { messageId } of stored) wanted.delete(messageId ?? '')
    const gone = await this.services.messages.getGone(this.chat.conversation, wanted)
    const opened = await this.services.decryption.call(stored, { localOnly: true })
    for (const reply of replies) {
      const { id, replyStub } = reply
      if (id === null || !replyStub) continue
      const quoted = opened.find(({ message }) => message.messageId === replyStub.messageId)
      const quote = this.quotes.get(replyStub.messageId) ?? { localId: null, replies: new Set() }
      quote.localId = quoted?.message.id ?? null
      quote.replies.add(id)
      this.quotes.set(replyStub.messageId, quote)
      // If an unedited message cannot be decrypted, its copy in the reply says the same, and may open with another key.
      if (quoted && (quoted.status === 'success' || quoted.message.revision > 0)) found.set(id, quoted)
      else if (gone.has(replyStub.messageId)) found.set(id, 'gone')
    }
    return found
  }

  /** Returns the replies that must be updated, because a message that they quote has changed, gone or arrived. */
  repliesTo(localIds: ReadonlySet<number>, found: readonly PrivateMessage[]): ReadonlySet<number> {
    const come = new Set(found.map(({ messageId }) => messageId))
    const touched = [...this.quotes].filter(([messageId, { localId }]) =>
      localId === null ? come.has(messageId) : localIds.has(localId),
    )
    return new Set(touched.flatMap(([, { replies }]) => [...replies]))
  }
}
