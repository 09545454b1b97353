import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import type { MessageFilesCubit } from '@/presentation/shared/messages/message_files_cubit'
import { type PrivateMessageViewModel, toPrivateMessageViewModel } from '../models/private_message_view_model'
import type { ChatContext } from './chat_context'
import type { ChatServices } from './chat_services'
import { QuotedMessages } from './quoted_messages'

/** Makes of stored messages what the chat shows: opened, with what they quote, and with their files. */
export class OpenedMessages {
  /** Own timed files that the user has uncovered. */
  private readonly revealed = new Set<number>()
  private readonly quotes: QuotedMessages

  constructor(
    chat: Pick<ChatContext, 'conversation'>,
    private readonly files: Pick<MessageFilesCubit, 'show'>,
    private readonly services: Pick<ChatServices, 'messages' | 'decryption'>,
  ) {
    this.quotes = new QuotedMessages(chat, services)
  }

  /** It is uncovered from the next time on that it is opened. */
  reveal(localId: number): void {
    this.revealed.add(localId)
  }

  async open(stored: readonly PrivateMessage[]): Promise<PrivateMessageViewModel[]> {
    if (stored.length === 0) return []
    const [opened, quoted] = await Promise.all([
      this.services.decryption.call(stored),
      this.quotes.find(stored),
    ])
    const messages = opened.map((result) => {
      const localId = result.message.id ?? 0
      const isRevealed = this.revealed.has(localId)
      return toPrivateMessageViewModel(result, { isRevealed, quoted: quoted.get(localId) })
    })
    const withFiles = opened.filter((_, index) => messages[index]?.media)
    if (withFiles.length > 0) void this.files.show(withFiles)
    return messages
  }

  /** The messages that look otherwise now that these have changed or gone, or have come. */
  repliesTo(localIds: ReadonlySet<number>, found: readonly PrivateMessage[]): ReadonlySet<number> {
    return this.quotes.repliesTo(localIds, found)
  }
}
