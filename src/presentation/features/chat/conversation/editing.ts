import { type BehaviorSubject, distinctUntilChanged, map, merge } from 'rxjs'
import { type PrivateMessageViewModel, toPrivateMessageViewModel } from '../models/private_message_view_model'
import type { ChatContext } from './chat_context'
import type { ChatServices } from './chat_services'
import type { Timeline } from './timeline'

/** The user gives a message other words. */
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
    // The message can have gone meanwhile, and the edit with it.
    if (chat.state.editing?.message.localId !== localId) return
    if (saved.ok) return this.drop(localId)
    // Whoever has heard that the message says something else by now can replace that too.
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

  /** The user has done with what was typed for the message. */
  drop(localId: number): void {
    this.services.words.edit(localId, null)
    if (this.chat.state.editing?.message.localId === localId) this.chat.patch({ editing: null })
  }

  /** The message whose edit is to be open again: it was refused, or the application has ended meanwhile. */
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
    // It was saved right before the application ended.
    if (opened.message.payload.content === services.words.edits[0]?.text.trim()) return this.drop(localId)
    chat.patch({ editing: { message: toPrivateMessageViewModel(opened), isSaving: false } })
  }

  /** Its new revision is no reason to refuse the edit as long as it says the same. */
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
