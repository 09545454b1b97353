import { type BehaviorSubject, distinctUntilChanged, map, merge } from 'rxjs'
import { type PrivateMessageViewModel, toPrivateMessageViewModel } from '../models/private_message_view_model'
import type { ChatContext } from './chat_context'
import type { ChatServices } from './chat_services'
import type { Timeline } from './timeline'

/** Lets the user change the text of a sent message. */
export class Editing {
  constructor(
    private readonly chat: ChatContext,
    timeline: Pick<Timeline, 'changes'>,
    private readonly isFieldFree: BehaviorSubject<boolean>,
    private readonly services: Pick<ChatServices, 'edit' | 'words' | 'messages' | 'decryption' | 'guard'>,
  ) {
    chat.own(timeline.changes.subscribe(({ gone }) => this.follow(gone)))
    const waiting = merge(isFieldFree, services.words.changes).pipe(
      map(() => this.waiting),
      distinctUntilChanged(),
    )
    chat.own(waiting.subscribe((localId) => void this.reopen(localId)))
  }

  readonly save = async (text: string): Promise<void> => {
    const { chat } = this
    const { editing } = chat.state
    if (!editing || editing.isSaving) return
    chat.patch({ editing: { ...editing, isSaving: true } })
    const { localId, revision: expectedRevision } = editing.message
    const { accountId } = chat.conversation
    const saved = await this.services.edit.call(accountId, { localId, text, expectedRevision })
    // The message may have been deleted meanwhile, which also closes the edit.
    if (chat.state.editing?.message.localId !== localId) return
    if (saved.ok) return this.drop(localId)
    // If the message was changed elsewhere, the user is told so, and can then save again to overwrite that change.
    const message = chat.state.messages.find((shown) => shown.localId === localId) ?? editing.message
    chat.patch({ editing: { message, isSaving: false } })
    chat.tell(saved.failure)
  }

  readonly cancel = (): void => {
    const { editing } = this.chat.state
    if (editing && !editing.isSaving) this.drop(editing.message.localId)
  }

  begin(message: PrivateMessageViewModel): void {
    const { editing, isRecording } = this.chat.state
    const isEditable = message.isMine && message.type === 'text' && message.messageId !== null
    if (!isEditable || editing?.isSaving) return
    if (isRecording) {
      this.chat.tell({ messageKey: 'chat.recording_first' })
      return
    }
    if (editing && editing.message.localId !== message.localId)
      this.services.words.returnEdit(editing.message.localId)
    this.chat.patch({ editing: { message, isSaving: false } })
    this.chat.announce({ name: 'fieldWanted' })
  }

  /** Discards what was typed for the message, and closes the edit if it is open. */
  drop(localId: number): void {
    this.services.words.edit(localId, null)
    if (this.chat.state.editing?.message.localId === localId) this.chat.patch({ editing: null })
  }

  /**
   * The message whose edit should open again, for example because it was refused, or was still open when the user left
   * the chat. Null if there is none, or while the text field is in use.
   */
  private get waiting(): number | null {
    return this.isFieldFree.value ? (this.services.words.edits[0]?.localId ?? null) : null
  }

  private async reopen(localId: number | null): Promise<void> {
    if (localId === null) return
    const { chat, services } = this
    const find = async () =>
      services.decryption.call(await services.messages.getVisible(chat.conversation, [localId]))
    const found = await services.guard.runAsync(find, { context: 'Editing.reopen' })
    if (!found.ok || chat.isClosed || this.waiting !== localId) return
    const [opened] = found.value
    if (!opened) return services.words.returnEdit(localId)
    // There is nothing left to save. For example, the edit was saved just before the application was closed.
    if (opened.message.payload.content === services.words.edits[0]?.text.trim()) return this.drop(localId)
    chat.patch({ editing: { message: toPrivateMessageViewModel(opened), isSaving: false } })
  }

  /**
   * Closes the edit if its message is gone. If the message has a new revision with the same text, the edit continues
   * from this revision, so that it is not refused.
   */
  private follow(gone: ReadonlySet<number>): void {
    const { editing, messages } = this.chat.state
    if (!editing) return
    const { localId, payload } = editing.message
    if (gone.has(localId)) {
      this.services.words.returnEdit(localId)
      this.chat.patch({ editing: null })
      return
    }
    const message = messages.find((shown) => shown.localId === localId)
    if (message?.payload.content === payload.content) this.chat.patch({ editing: { ...editing, message } })
  }
}
