import { merge, type Observable, of, switchMap } from 'rxjs'
import { type PrivateMessageViewModel, toPrivateMessageViewModel } from '../models/private_message_view_model'
import type { ChatContext } from './chat_context'
import type { ChatServices } from './chat_services'
import type { Timeline } from './timeline'
import type { WayToMessage } from './way_to_message'

/** Replies, and the way to the message that one answers. */
export class Replies {
  constructor(
    private readonly chat: ChatContext,
    timeline: Pick<Timeline, 'changes'>,
    private readonly way: WayToMessage,
    private readonly services: Pick<ChatServices, 'messages' | 'decryption'>,
  ) {
    chat.own(timeline.changes.subscribe(({ gone }) => this.follow(gone)))
  }

  readonly select = ({ localId }: PrivateMessageViewModel): void => {
    const message = this.chat.state.messages.find((shown) => shown.localId === localId)
    if (message?.messageId) this.chat.patch({ replyingToMessage: message })
  }

  /** A draft answers it that is there again. */
  readonly selectStored = async (messageId: string): Promise<void> => {
    const message = await this.readTarget(messageId)
    const { replyingToMessage, editing } = this.chat.state
    if (message && !replyingToMessage && !editing) this.chat.patch({ replyingToMessage: message })
  }

  /** The answer to it was not sent. Meanwhile the user may have turned to another message. */
  selectAgain(message: PrivateMessageViewModel | null | undefined): void {
    const { replyingToMessage, editing } = this.chat.state
    if (message && !replyingToMessage && !editing) this.select(message)
  }

  readonly cancel = (): void => this.chat.patch({ replyingToMessage: null })

  /** What the message answers that is sent now; the next one answers nothing. */
  take(): PrivateMessageViewModel | null {
    const { replyingToMessage } = this.chat.state
    this.cancel()
    return replyingToMessage
  }

  /** Shows the quoted message among the others, with all that lies between, where that is possible. */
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

  /** The message that is being answered is as it is among the others, and goes with it. */
  private follow(gone: ReadonlySet<number>): void {
    const { replyingToMessage: reply, messages } = this.chat.state
    if (!reply) return
    const now = gone.has(reply.localId) ? null : messages.find(({ localId }) => localId === reply.localId)
    if (now !== undefined) this.chat.patch({ replyingToMessage: now })
  }

  private async readTarget(messageId: string): Promise<PrivateMessageViewModel | null> {
    const found = await this.services.messages.getReplyTargets(this.chat.conversation, [messageId])
    const [opened] = await this.services.decryption.call(found, { localOnly: true })
    return opened?.status === 'success' ? toPrivateMessageViewModel(opened) : null
  }
}
