import type { DeletePrivateMessageParams } from '@/application/chat/messages/delete_private_message_use_case'
import type { PerformMessageActionType } from '@/domain/chat/messages/message_action_type'
import type { MessageFilesCubit } from '@/presentation/shared/messages/message_files_cubit'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import type { ChatContext } from './chat_context'
import type { ChatServices } from './chat_services'
import type { Replies } from './replies'
import type { Timeline } from './timeline'

type Message = PrivateMessageViewModel

/** What the menu of a message offers. */
export class MessageActions {
  private readonly deleting = new Set<number>()

  constructor(
    private readonly chat: ChatContext,
    timeline: Pick<Timeline, 'changes'>,
    private readonly replies: Pick<Replies, 'cancel'>,
    private readonly files: Pick<MessageFilesCubit, 'cancel' | 'transfer'>,
    private readonly services: Pick<ChatServices, 'deleteMessage' | 'retry' | 'edit' | 'clipboard' | 'guard'>,
  ) {
    const edited = () => chat.state.editing?.message.localId ?? 0
    chat.own(timeline.changes.subscribe(({ gone }) => gone.has(edited()) && chat.patch({ editing: null })))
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
    chat.patch({ editing: saved.ok ? null : { ...editing, isSaving: false } })
    if (!saved.ok) chat.tell(saved.failure)
  }

  readonly cancelEdit = (): void => {
    if (!this.chat.state.editing?.isSaving) this.chat.patch({ editing: null })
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
    this.replies.cancel()
    this.chat.patch({ editing: { message, isSaving: false } })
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
    this.files.cancel(localId)
    const deleted = await this.services.deleteMessage.call(this.chat.conversation.accountId, params)
    this.deleting.delete(localId)
    if (!deleted.ok) this.chat.tell(deleted.failure)
  }
}
