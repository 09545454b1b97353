import { distinctUntilChanged, map, startWith } from 'rxjs'
import type { MessageDrafts } from '@/application/chat/messages/message_drafts'
import { Cubit } from '@/platform/state_holders/cubit'
import type { PrivateMessageCubit } from '../private_message_cubit'

type Chat = Pick<
  PrivateMessageCubit,
  'conversation' | 'state' | 'stream' | 'effects' | 'reply' | 'send' | 'saveEdit' | 'setTyping'
>

/**
 * The text in the composer. Words that their user has typed are never lost: they come back after an edit, after a
 * message that could not be stored, and when the chat is opened again.
 */
export class ComposerCubit extends Cubit<{ readonly text: string }> {
  /** What stood there before a message was edited. */
  private setAside: string | null = null

  constructor(
    private readonly chat: Chat,
    private readonly drafts: Pick<MessageDrafts, 'get' | 'keep' | 'beginSending'>,
  ) {
    super({ text: '' })
    void this.restoreDraft()
    const edited = chat.stream.pipe(
      startWith(chat.state),
      map(({ editing }) => editing?.message ?? null),
      distinctUntilChanged((before, now) => before?.localId === now?.localId),
    )
    this.own(edited.subscribe((message) => this.showEdited(message?.payload.content ?? null)))
    this.own(
      chat.effects.subscribe((effect) => {
        if (effect.name !== 'textNotSent' || !this.takeBack(effect.text)) return
        const { replyingToMessage: reply } = effect
        if (reply && !chat.state.replyingToMessage) chat.reply(reply)
      }),
    )
  }

  readonly write = (text: string): void => {
    this.patch({ text })
    if (this.chat.state.editing) return
    this.drafts.keep(this.chat.conversation, text)
    this.chat.setTyping(text.trim() !== '')
  }

  /** Sends the message or saves the edit. */
  readonly send = (): void => {
    const text = this.state.text.trim()
    if (text === '') return
    if (this.chat.state.editing) {
      this.chat.saveEdit(text)
      return
    }
    this.patch({ text: '' })
    const draftId = this.drafts.beginSending(this.chat.conversation)
    this.chat.send(text, draftId)
  }

  private async restoreDraft(): Promise<void> {
    const draft = await this.drafts.get(this.chat.conversation)
    if (draft !== '') this.takeBack(draft)
  }

  /** Only an empty composer takes words back; false when there are others. */
  private takeBack(text: string): boolean {
    if (this.isClosed || (this.setAside ?? this.state.text) !== '') return false
    if (this.setAside === null) this.patch({ text })
    else this.setAside = text
    this.drafts.keep(this.chat.conversation, text)
    return true
  }

  private showEdited(text: string | null): void {
    if (text !== null) {
      this.setAside ??= this.state.text
      this.patch({ text })
    } else if (this.setAside !== null) {
      this.patch({ text: this.setAside })
      this.setAside = null
    }
  }
}
