import { distinctUntilChanged, filter, map, skip, startWith } from 'rxjs'
import type { MessageDrafts } from '@/application/chat/messages/message_drafts'
import { Cubit } from '@/platform/state_holders/cubit'
import type { PrivateMessageCubit } from '../private_message_cubit'

type Chat = Pick<
  PrivateMessageCubit,
  | 'conversation'
  | 'state'
  | 'stream'
  | 'effects'
  | 'send'
  | 'explainRefusal'
  | 'saveEdit'
  | 'setTyping'
  | 'replyAgain'
>

/**
 * The text in the composer. Words that their user has typed are never lost: they come back after an edit, after a
 * message that could not be stored or was refused, and when the chat is opened again.
 */
export class ComposerCubit extends Cubit<{ readonly text: string }> {
  /** What stood there before a message was edited. */
  private setAside: string | null = null
  /** The server's id of the message that the draft has answered before, as long as it still does. */
  private answeredBefore: string | null = null
  /** With which the edit began that is open. */
  private edited: string | null = null

  constructor(
    private readonly chat: Chat,
    private readonly drafts: Pick<
      MessageDrafts,
      'watch' | 'restore' | 'keep' | 'answered' | 'beginSending' | 'giveBack'
    >,
  ) {
    super({ text: '' })
    this.own(drafts.watch(chat.conversation).subscribe((draft) => this.show(draft)))
    this.own(
      chat.effects.subscribe(({ name }) => {
        if (name === 'textRefused') void this.restore()
        const isNew = this.state.text !== chat.state.editing?.message.payload.content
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
    const answered = chat.stream.pipe(
      startWith(chat.state),
      // An edit answers nothing; what the draft answers waits until it is over.
      filter(({ editing }) => editing === null),
      map(({ replyingToMessage }) => replyingToMessage?.messageId),
      distinctUntilChanged(),
      skip(1),
    )
    this.own(
      answered.subscribe((messageId) => {
        if (messageId !== this.answeredBefore) this.answeredBefore = null
        this.keepAnswer()
      }),
    )
  }

  /** The user has just chosen to answer, and wants to write. */
  get isAnswerNew(): boolean {
    return this.answeredBefore === null
  }

  readonly write = (text: string): void => {
    this.patch({ text })
    if (this.chat.state.editing) return
    this.keep()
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
    void this.answerAgain()
  }

  private keep(): void {
    const answers = this.chat.state.replyingToMessage?.messageId ?? this.answeredBefore
    this.drafts.keep(this.chat.conversation, this.state.text, answers)
  }

  private keepAnswer(): void {
    if (this.state.text !== '' && !this.chat.state.editing) this.keep()
  }

  /** The draft is there again, and with it the message that it answers, unless another one is answered by now. */
  private async answerAgain(): Promise<void> {
    const answers = this.drafts.answered(this.chat.conversation)
    const { editing, replyingToMessage } = this.chat.state
    if (answers !== null && this.state.text !== '' && !editing && !replyingToMessage) {
      this.answeredBefore = answers
      await this.chat.replyAgain(answers)
      if (!this.chat.state.replyingToMessage) this.answeredBefore = null
    }
    if (!this.isClosed) this.keepAnswer()
  }

  private show(draft: string): void {
    if (this.setAside === null) this.patch({ text: draft })
    else this.setAside = draft
  }

  private showEdited(text: string | null): void {
    const { edited: before } = this
    this.edited = text
    if (text !== null) {
      // Another message is edited now: what was half-written for the first one goes into the draft.
      if (before !== null && this.state.text !== before)
        this.drafts.giveBack(this.chat.conversation, this.state.text)
      this.setAside ??= this.state.text
      this.patch({ text })
    } else if (this.setAside !== null) {
      this.patch({ text: this.setAside })
      this.setAside = null
      void this.answerAgain()
    }
  }
}
