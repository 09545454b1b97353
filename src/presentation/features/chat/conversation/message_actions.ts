import type { DeletePrivateMessageParams } from '@/application/chat/messages/delete_private_message_use_case'
import type { PerformMessageActionType } from '@/domain/chat/messages/message_action_type'
import type { MessageFilesCubit } from '@/presentation/shared/messages/message_files_cubit'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import type { ChatContext } from './chat_context'
import type { ChatServices } from './chat_services'
import type { Editing } from './editing'

type Message = PrivateMessageViewModel

/** Carries out what the user chooses in the menu of a message, except for `reply` and `report`. */
export class MessageActions {
  private readonly deleting = new Set<number>()

  constructor(
    private readonly chat: ChatContext,
    private readonly editing: Pick<Editing, 'begin' | 'drop'>,
    private readonly files: Pick<MessageFilesCubit, 'cancel' | 'transfer'>,
    private readonly services: Pick<ChatServices, 'deleteMessage' | 'retry' | 'clipboard' | 'guard'>,
  ) {}

  readonly perform = async (
    action: Exclude<PerformMessageActionType, 'report'>,
    message: Message,
    forEveryone = false,
  ): Promise<void> => {
    const { localId, payload } = message
    if (action === 'edit') return this.editing.begin(message)
    if (action === 'retry') return this.retry(message)
    if (action === 'copy') return this.copy(payload.content)
    await this.delete({ localId, cancelSending: action === 'cancelSending', forEveryone })
  }

  private async copy(text: string): Promise<void> {
    const copied = await this.services.guard.runAsync(() => this.services.clipboard.copyToClipboard(text), {
      context: 'MessageActions.copy',
    })
    this.chat.tell(copied.ok ? { messageKey: 'chat.copied' } : copied.failure)
  }

  /** Sends a failed message again. One with a file is handed to `files`, which uploads the file first. */
  private async retry({ localId, media }: Message): Promise<void> {
    if (media) return this.files.transfer(localId)
    const retried = await this.services.retry.call(this.chat.conversation.accountId, { localId })
    if (!retried.ok) this.chat.tell(retried.failure)
  }

  private async delete(params: DeletePrivateMessageParams): Promise<void> {
    const { localId } = params
    if (this.deleting.has(localId)) return
    this.deleting.add(localId)
    // Discards the text of an open edit. If the message expires or is deleted elsewhere, this text returns to the field
    // instead.
    this.editing.drop(localId)
    this.files.cancel(localId)
    const deleted = await this.services.deleteMessage.call(this.chat.conversation.accountId, params)
    this.deleting.delete(localId)
    if (!deleted.ok) this.chat.tell(deleted.failure)
  }
}
