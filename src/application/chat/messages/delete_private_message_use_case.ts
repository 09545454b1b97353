import type { ChatRequests } from '@/application/socket/chat_requests'
import { SocketPushException } from '@/application/socket/socket_push_exception'
import { AccountContext } from '@/core/context/account_context'
import { defaultErrorMapper } from '@/core/errors/default_error_mapper'
import { type Failure, NetworkFailure, RateLimitFailure, ValidationFailure } from '@/core/errors/failure'
import type { Guard } from '@/core/errors/guard'
import { failed, flatResult, type Result, success } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import { explainRefusedChange } from '@/domain/chat/chats/chat_mutation_events'
import type { ChatMutationRepository } from '@/domain/chat/chats/chat_mutation_repository'
import type { OutboundMessageRepository } from '@/domain/chat/messages/outbound_message_repository'
import { conversationOf, type PrivateMessage } from '@/domain/chat/messages/private_message'
import type { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import type { ChatMutationSync } from '../catching_up/chat_mutation_sync'

const tooLate = new ValidationFailure('chat.error.already_sent')

function explain(error: unknown): Failure {
  if (!(error instanceof SocketPushException)) return defaultErrorMapper(error)
  if (error.outcomeUnknown) return new NetworkFailure('errors.unanswered_repeat')
  return error.retryableRejection
    ? new RateLimitFailure()
    : new ValidationFailure(explainRefusedChange(error.reason))
}

export interface DeletePrivateMessageParams {
  readonly localId: number
  /** Deletes the message only if it has not been sent yet, and fails otherwise. */
  readonly cancelSending?: boolean
  /** Deletes the message on all devices of both users, not only on this one. */
  readonly forEveryone?: boolean
}

/** Deletes a message, whether it is a draft or the server has it already. */
export class DeletePrivateMessageUseCase extends AccountUseCase<void, DeletePrivateMessageParams> {
  constructor(
    private readonly messages: Pick<PrivateMessageRepository, 'findByLocalId'>,
    private readonly drafts: Pick<OutboundMessageRepository, 'discardDraft'>,
    private readonly mutations: Pick<ChatMutationRepository, 'deleteMessage'>,
    private readonly requests: Pick<ChatRequests, 'deleteTimed'>,
    private readonly sync: Pick<ChatMutationSync, 'flush'>,
    private readonly guard: Guard,
  ) {
    super()
  }

  protected async execute(params: DeletePrivateMessageParams): Promise<Result<void>> {
    const context = 'DeletePrivateMessageUseCase'
    return flatResult(await this.guard.runAsync(() => this.delete(params), { context, onError: explain }))
  }

  private async delete(params: DeletePrivateMessageParams): Promise<Result<void>> {
    const { localId, cancelSending = false, forEveryone = false } = params
    const message = await this.messages.findByLocalId(localId)
    if (!message) return success()
    const isOwn = message.userAccountId === AccountContext.currentId
    if (!isOwn) return failed(new ValidationFailure())
    const { messageId } = message
    if (messageId === null) return this.discard(message, localId, cancelSending)
    if (cancelSending) return failed(tooLate)
    await this.remove(message, messageId, forEveryone)
    return success()
  }

  private async discard(
    message: PrivateMessage,
    localId: number,
    cancelSending: boolean,
  ): Promise<Result<void>> {
    const draft = { ...conversationOf(message), localId }
    // The message may have been sent since it was read above.
    const isDiscarded = await this.drafts.discardDraft(draft, cancelSending ? 'sending' : undefined)
    return isDiscarded ? success() : failed(tooLate)
  }

  private async remove(message: PrivateMessage, messageId: string, forEveryone: boolean): Promise<void> {
    const conversation = conversationOf(message)
    const { accountId, peerId: peerUserId } = conversation
    const isTimed = (message.ttlSeconds ?? 0) > 0
    // The deletion of a timed message is not stored here to be sent later, so the service has to accept it first.
    if (forEveryone && isTimed) await this.requests.deleteTimed(peerUserId, messageId)
    const command = { requestId: crypto.randomUUID(), action: 'delete', peerUserId, messageId } as const
    await this.mutations.deleteMessage(conversation, messageId, forEveryone && !isTimed ? command : undefined)
    this.sync.flush(accountId)
  }
}
