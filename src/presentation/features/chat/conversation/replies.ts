import { merge, type Observable, of, switchMap } from 'rxjs'
import { type PrivateMessageViewModel, toPrivateMessageViewModel } from '../models/private_message_view_model'
import type { ChatContext } from './chat_context'
import type { ChatServices } from './chat_services'
import type { OlderHistory } from './older_history'

/** So many pages are gone through on the way to a quoted message. */
const mostPages = 60

/** Replies, and the way to the message that one answers. */
export class Replies {
  constructor(
    private readonly chat: ChatContext,
    private readonly older: Pick<OlderHistory, 'load'>,
    private readonly services: Pick<ChatServices, 'messages' | 'decryption'>,
  ) {}

  readonly select = ({ localId }: PrivateMessageViewModel): void => {
    const message = this.chat.state.messages.find((shown) => shown.localId === localId)
    if (message?.messageId) this.chat.patch({ replyingToMessage: message })
  }

  readonly cancel = (): void => this.chat.patch({ replyingToMessage: null })

  /** Shows the quoted message among the others, with all that lies between, where that is possible. */
  readonly openTarget = async ({ repliedMessage }: PrivateMessageViewModel): Promise<void> => {
    const { chat } = this
    if (!repliedMessage) return
    const { messageId } = repliedMessage
    const wanted = chat.begin('openTarget')
    if (this.showIfThere(messageId)) return
    const [target] = await this.services.messages.getReplyTargets(chat.conversation, [messageId])
    if (!wanted()) return
    if (!target) return chat.tell({ messageKey: 'label.message_not_found' })
    for (let page = 0; page < mostPages; page++) {
      const oldest = chat.state.messages.at(-1)
      await this.older.load()
      if (!wanted() || this.showIfThere(messageId)) return
      if (chat.state.messages.at(-1) === oldest) break
    }
    chat.announce({ name: 'showReplyTarget', messageId })
  }

  watchTarget(messageId: string): Observable<PrivateMessageViewModel | null> {
    return merge(of(null), this.services.messages.changedIds).pipe(
      switchMap(() => this.readTarget(messageId)),
    )
  }

  private showIfThere(messageId: string): boolean {
    const message = this.chat.state.messages.find((shown) => shown.messageId === messageId)
    if (message) this.chat.announce({ name: 'showMessage', localId: message.localId })
    return message !== undefined
  }

  private async readTarget(messageId: string): Promise<PrivateMessageViewModel | null> {
    const found = await this.services.messages.getReplyTargets(this.chat.conversation, [messageId])
    const [opened] = await this.services.decryption.call(found, { localOnly: true })
    return opened?.status === 'success' ? toPrivateMessageViewModel(opened) : null
  }
}
