import { distinctUntilChanged, map, merge, type Observable, of, startWith, switchMap } from 'rxjs'
import type { DecryptedMessageResult } from '@/application/chat/encryption/decrypt_message_list_use_case'
import { type PrivateMessageViewModel, toPrivateMessageViewModel } from '../models/private_message_view_model'
import type { ChatContext } from './chat_context'
import type { ChatServices } from './chat_services'
import type { Timeline } from './timeline'
import type { WayToMessage } from './way_to_message'

/** Selects the message that the user answers, and leads from a reply to the message that it quotes. */
export class Replies {
  constructor(
    private readonly chat: ChatContext,
    timeline: Pick<Timeline, 'changes'>,
    private readonly way: WayToMessage,
    private readonly services: Pick<ChatServices, 'messages' | 'decryption' | 'words' | 'guard'>,
  ) {
    chat.own(timeline.changes.subscribe(({ gone }) => this.follow(gone)))
    const answered = services.words.changes.pipe(
      startWith(null),
      map(() => services.words.draft.answers),
      distinctUntilChanged(),
    )
    chat.own(answered.subscribe((messageId) => void this.show(messageId)))
  }

  readonly select = ({ messageId }: PrivateMessageViewModel): void => {
    if (!messageId) return
    this.services.words.answer(messageId)
    this.chat.announce({ name: 'fieldWanted' })
  }

  /**
   * To be called if an answer was not sent: selects the answered message again, unless the user has begun another
   * message.
   */
  selectAgain(message: PrivateMessageViewModel | null): void {
    const { words } = this.services
    if (message && !words.hasDraft) words.answer(message.messageId)
  }

  readonly cancel = (): void => this.services.words.answer(null)

  /** Returns the message that the user is answering, and deselects it, so that the next message is no answer. */
  take(): PrivateMessageViewModel | null {
    const { replyingToMessage } = this.chat.state
    this.cancel()
    return replyingToMessage
  }

  /**
   * Loads all messages back to the quoted one, and shows it in the list. If that fails, for example because it is too
   * far back, a sheet shows it.
   */
  readonly openTarget = async ({ repliedMessage }: PrivateMessageViewModel): Promise<void> => {
    const { chat } = this
    if (!repliedMessage) return
    const { messageId } = repliedMessage
    const isHere =
      chat.state.messages.some((shown) => shown.messageId === messageId) ||
      (await this.services.messages.getReplyTargets(chat.conversation, [messageId])).length > 0
    if (!isHere) return chat.tell({ messageKey: 'label.message_not_found' })
    const found = await this.way.find((shown) => shown.messageId === messageId)
    if (found === 'tooFar') chat.announce({ name: 'showReplyTarget', messageId })
    else if (found !== 'left') chat.announce({ name: 'showMessage', localId: found.localId, as: 'quoted' })
  }

  readonly watchTarget = (messageId: string): Observable<PrivateMessageViewModel | null> => {
    return merge(of(null), this.services.messages.changedIds).pipe(
      switchMap(() => this.readTarget(messageId)),
    )
  }

  /** Shows above the text field which message the draft answers. */
  private async show(messageId: string | null): Promise<void> {
    const { chat, services } = this
    const isWanted = chat.begin('answered')
    if (messageId === null) return chat.patch({ replyingToMessage: null })
    const shown = chat.state.messages.find((message) => message.messageId === messageId)
    if (shown) return chat.patch({ replyingToMessage: shown })
    const found = await services.guard.runAsync(() => this.read(messageId), { context: 'Replies.show' })
    if (!isWanted() || !found.ok) return
    if (found.value) chat.patch({ replyingToMessage: toPrivateMessageViewModel(found.value) })
    else this.cancel()
  }

  /** Updates the message that is being answered when it changes in the list, and deselects it when it is gone. */
  private follow(gone: ReadonlySet<number>): void {
    const { replyingToMessage: reply, messages } = this.chat.state
    if (!reply) return
    const now = messages.find(({ localId }) => localId === reply.localId)
    if (gone.has(reply.localId)) this.cancel()
    else if (now) this.chat.patch({ replyingToMessage: now })
  }

  private async readTarget(messageId: string): Promise<PrivateMessageViewModel | null> {
    const found = await this.read(messageId)
    return found?.status === 'success' ? toPrivateMessageViewModel(found) : null
  }

  private async read(messageId: string): Promise<DecryptedMessageResult | undefined> {
    const found = await this.services.messages.getReplyTargets(this.chat.conversation, [messageId])
    const [opened] = await this.services.decryption.call(found, { localOnly: true })
    return opened
  }
}
