import { filter } from 'rxjs'
import { valueOr } from '@/core/errors/result'
import { ChatMutationFailedEvent, explainRefusedChange } from '@/domain/chat/chats/chat_mutation_events'
import { type PrivateMessageViewModel, toPrivateMessageViewModel } from '../models/private_message_view_model'
import { type ChatContext, isAbout } from './chat_context'
import type { ChatServices } from './chat_services'
import type { Timeline } from './timeline'

const secondTryAfter = 1_000

/** The user gives a message other words. */
export class Editing {
  /** A new message: nothing else may open under the fingers. */
  isWriting = false

  constructor(
    private readonly chat: ChatContext,
    timeline: Pick<Timeline, 'changes'>,
    private readonly services: Pick<ChatServices, 'edit' | 'refused' | 'decryption' | 'events' | 'guard'>,
  ) {
    chat.own(timeline.changes.subscribe(({ gone }) => this.follow(gone)))
    chat.own(
      services.events
        .on(ChatMutationFailedEvent)
        .pipe(filter((event) => isAbout(chat.conversation, event)))
        .subscribe(({ code }) => {
          chat.tell({ messageKey: explainRefusedChange(code) })
          void this.reopenRefused()
        }),
    )
    void this.reopenRefused()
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
    if (saved.ok) {
      chat.patch({ editing: null })
      return this.reopenRefused()
    }
    // Whoever has heard that the message says something else by now can replace that too.
    const message = chat.state.messages.find((shown) => shown.localId === localId) ?? editing.message
    chat.patch({ editing: { ...editing, message, isSaving: false } })
    chat.tell(saved.failure)
  }

  readonly cancel = (): void => {
    if (!this.chat.state.editing?.isSaving) void this.drop()
  }

  begin(message: PrivateMessageViewModel): void {
    const isEditable = message.isMine && message.type === 'text' && message.messageId !== null
    if (!isEditable || this.chat.state.editing?.isSaving) return
    if (this.chat.state.isRecording) {
      this.chat.tell({ messageKey: 'chat.recording_first' })
      return
    }
    const editing = { message, text: message.payload.content, isSaving: false }
    this.chat.patch({ replyingToMessage: null, editing })
  }

  /** What was typed for the message goes with it. */
  dropOf(localId: number): void {
    if (this.chat.state.editing?.message.localId === localId) void this.drop()
  }

  private async drop(): Promise<void> {
    const { chat, services } = this
    const { editing } = chat.state
    if (!editing) return
    chat.patch({ editing: null })
    const forget = () => services.refused.forgetEdit(chat.conversation, editing.message.localId)
    await services.guard.runBoundary(forget, 'Editing.drop')
    await this.reopenRefused()
  }

  /** An edit that the service has refused is open again, with what was typed, until its user has done with it. */
  private async reopenRefused(): Promise<void> {
    const { chat, services } = this
    const found = await services.guard.runAsync(() => services.refused.getAll(chat.conversation), {
      context: 'Editing.reopenRefused',
    })
    const refused = valueOr(found, []).find(({ edited }) => edited)
    const [opened] = refused?.edited ? await services.decryption.call([refused.edited]) : []
    if (!refused || !opened || chat.state.editing || chat.isClosed) return
    if (this.isWriting || chat.state.isRecording) {
      setTimeout(() => void this.reopenRefused(), secondTryAfter)
      return
    }
    const message = toPrivateMessageViewModel(opened)
    const editing = { message, text: refused.text, isSaving: false }
    chat.patch({ replyingToMessage: null, editing })
  }

  /** Its new revision is no reason to refuse the edit as long as it says the same. */
  private follow(gone: ReadonlySet<number>): void {
    const { editing, messages } = this.chat.state
    if (!editing) return
    const { localId, payload } = editing.message
    if (gone.has(localId)) {
      this.chat.announce({ name: 'editedMessageGone' })
      void this.drop()
      return
    }
    const message = messages.find((shown) => shown.localId === localId)
    if (message?.payload.content === payload.content) this.chat.patch({ editing: { ...editing, message } })
  }
}
