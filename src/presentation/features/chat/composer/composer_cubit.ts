import { distinctUntilChanged, map, startWith } from 'rxjs'
import type { MessageDrafts } from '@/application/chat/messages/message_drafts'
import { Cubit } from '@/platform/state_holders/cubit'
import type { PrivateMessageCubit } from '../private_message_cubit'

type Chat = Pick<
  PrivateMessageCubit,
  'conversation' | 'state' | 'stream' | 'effects' | 'send' | 'explainRefusal' | 'saveEdit' | 'setTyping'
>

/**
 * The text in the composer. Words that their user has typed are never lost: they come back after an edit, after a
 * message that could not be stored or was refused, and when the chat is opened again.
 */
export class ComposerCubit extends Cubit<{ readonly text: string }> {
  /** What stood there before a message was edited. */
  private setAside: string | null = null

  constructor(
    private readonly chat: Chat,
    private readonly drafts: Pick<MessageDrafts, 'watch' | 'restore' | 'keep' | 'beginSending' | 'giveBack'>,
  ) {
    super({ text: '' })
    this.own(drafts.watch(chat.conversation).subscribe((draft) => this.show(draft)))
    this.own(
      chat.effects.subscribe(({ name }) => {
        if (name === 'textRefused') void this.restore()
        const isNew = this.state.text !== chat.state.editing?.text
        if (name === 'editedMessageGone' && isNew) drafts.giveBack(chat.conversation, this.state.text)
      }),
    )
    void this.restore()
    const edited = chat.stream.pipe(
      startWith(chat.state),
      map(({ editing }) => editing),
      distinctUntilChanged((before, now) => before?.message.localId === now?.message.localId),
    )
    this.own(edited.subscribe((editing) => this.showEdited(editing?.text ?? null)))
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
    void this.sendText(text)
  }

  private async sendText(text: string): Promise<void> {
    const { conversation } = this.chat
    const draftId = this.drafts.beginSending(conversation)
    if (!(await this.chat.send(text, draftId))) this.drafts.giveBack(conversation, text)
    // There may be more than had room.
    else await this.restore()
  }

  private async restore(): Promise<void> {
    const messageKey = await this.drafts.restore(this.chat.conversation)
    if (messageKey) this.chat.explainRefusal(messageKey)
  }

  private show(draft: string): void {
    if (this.setAside === null) this.patch({ text: draft })
    else this.setAside = draft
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
