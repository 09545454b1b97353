import { filter } from 'rxjs'
import type { DeletePrivateMessageParams } from '@/application/chat/messages/delete_private_message_use_case'
import { valueOr } from '@/core/errors/result'
import { ChatMutationFailedEvent, explainRefusedChange } from '@/domain/chat/chats/chat_mutation_events'
import type { PerformMessageActionType } from '@/domain/chat/messages/message_action_type'
import type { MessageFilesCubit } from '@/presentation/shared/messages/message_files_cubit'
import { type PrivateMessageViewModel, toPrivateMessageViewModel } from '../models/private_message_view_model'
import type { ChatContext } from './chat_context'
import type { ChatServices } from './chat_services'
import type { Timeline } from './timeline'

type Message = PrivateMessageViewModel

const secondTryAfter = 1_000

/** What the menu of a message offers. */
export class MessageActions {
  private readonly deleting = new Set<number>()
  /** A new message: nothing else may open under the fingers. */
  isWriting = false

  constructor(
    private readonly chat: ChatContext,
    timeline: Pick<Timeline, 'changes'>,
    private readonly files: Pick<MessageFilesCubit, 'cancel' | 'transfer'>,
    private readonly services: Pick<
      ChatServices,
      'deleteMessage' | 'retry' | 'edit' | 'refused' | 'decryption' | 'events' | 'clipboard' | 'guard'
    >,
  ) {
    const { accountId, peerId } = chat.conversation
    chat.own(timeline.changes.subscribe(({ gone }) => this.followEdited(gone)))
    chat.own(
      services.events
        .on(ChatMutationFailedEvent)
        .pipe(filter(({ forUserId, peerUserId }) => forUserId === accountId && peerUserId === peerId))
        .subscribe(({ code }) => {
          chat.tell({ messageKey: explainRefusedChange(code) })
          void this.reopenRefused()
        }),
    )
    void this.reopenRefused()
  }

  readonly perform = async (
    action: Exclude<PerformMessageActionType, 'report'>,
    message: Message,
    forEveryone = false,
  ): Promise<void> => {
    const { localId, payload } = message
    if (action === 'edit') return this.beginEdit(message)
    if (action === 'retry') return this.retry(message)
    if (action === 'copy') return this.copy(payload.content)
    await this.delete({ localId, cancelSending: action === 'cancelSending', forEveryone })
  }

  readonly saveEdit = async (text: string): Promise<void> => {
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

  readonly cancelEdit = (): void => {
    if (!this.chat.state.editing?.isSaving) void this.dropEdit()
  }

  private async copy(text: string): Promise<void> {
    const copied = await this.services.guard.runAsync(() => this.services.clipboard.copyToClipboard(text), {
      context: 'MessageActions.copy',
    })
    if (copied.ok) this.chat.announce({ name: 'notice', messageKey: 'chat.copied' })
  }

  private beginEdit(message: Message): void {
    const isEditable = message.isMine && message.type === 'text' && message.messageId !== null
    if (!isEditable || this.chat.state.editing?.isSaving) return
    if (this.chat.state.isRecording) {
      this.chat.tell({ messageKey: 'chat.recording_first' })
      return
    }
    const editing = { message, text: message.payload.content, isSaving: false }
    this.chat.patch({ replyingToMessage: null, editing })
  }

  private async dropEdit(): Promise<void> {
    const { chat, services } = this
    const { editing } = chat.state
    if (!editing) return
    chat.patch({ editing: null })
    const forget = () => services.refused.forgetEdit(chat.conversation, editing.message.localId)
    await services.guard.runBoundary(forget, 'MessageActions.dropEdit')
    await this.reopenRefused()
  }

  /** An edit that the service has refused is open again, with what was typed, until its user has done with it. */
  private async reopenRefused(): Promise<void> {
    const { chat, services } = this
    const found = await services.guard.runAsync(() => services.refused.getAll(chat.conversation), {
      context: 'MessageActions.reopenRefused',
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
  private followEdited(gone: ReadonlySet<number>): void {
    const { editing, messages } = this.chat.state
    if (!editing) return
    const { localId, payload } = editing.message
    if (gone.has(localId)) {
      this.chat.announce({ name: 'editedMessageGone' })
      void this.dropEdit()
      return
    }
    const message = messages.find((shown) => shown.localId === localId)
    if (message?.payload.content === payload.content) this.chat.patch({ editing: { ...editing, message } })
  }

  /** A message with a file goes once that has arrived, which only the way of files finds out. */
  private async retry({ localId, media }: Message): Promise<void> {
    if (media) return this.files.transfer(localId)
    const retried = await this.services.retry.call(this.chat.conversation.accountId, { localId })
    if (!retried.ok) this.chat.tell(retried.failure)
  }

  private async delete(params: DeletePrivateMessageParams): Promise<void> {
    const { localId } = params
    if (this.deleting.has(localId)) return
    this.deleting.add(localId)
    // What was typed for it goes too: only of a message that others take away do the words return to the field.
    if (this.chat.state.editing?.message.localId === localId) void this.dropEdit()
    this.files.cancel(localId)
    const deleted = await this.services.deleteMessage.call(this.chat.conversation.accountId, params)
    this.deleting.delete(localId)
    if (!deleted.ok) this.chat.tell(deleted.failure)
  }
}
