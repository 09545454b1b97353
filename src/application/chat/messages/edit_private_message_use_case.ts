import type { SecureTimeService } from '@/application/device/secure_time_service'
import { AccountContext } from '@/core/context/account_context'
import { ValidationFailure } from '@/core/errors/failure'
import type { Guard } from '@/core/errors/guard'
import { failed, flatResult, type Result, success } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { EditCommand } from '@/domain/chat/chats/chat_command'
import type { ChatMutationRepository } from '@/domain/chat/chats/chat_mutation_repository'
import { longestText } from '@/domain/chat/messages/longest_text'
import { type PayloadMessage, payloadToJsonText } from '@/domain/chat/messages/payload_message'
import { conversationOf, type PrivateMessage } from '@/domain/chat/messages/private_message'
import type { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import type { ChatMutationSync } from '../catching_up/chat_mutation_sync'
import type { EncryptMessageUseCase } from '../encryption/encrypt_message_use_case'
import { keysOf } from '../encryption/message_keys'

export interface EditPrivateMessageParams {
  readonly localId: number
  readonly text: string
  /** The revision of the message that the user saw. */
  readonly expectedRevision: number
}

/** Edits one of the user's own text messages: on this device at once, elsewhere as soon as there is a connection. */
export class EditPrivateMessageUseCase extends AccountUseCase<void, EditPrivateMessageParams> {
  constructor(
    private readonly messages: Pick<PrivateMessageRepository, 'findByLocalId'>,
    private readonly mutations: Pick<ChatMutationRepository, 'queueEdit'>,
    private readonly encryption: EncryptMessageUseCase,
    private readonly sync: Pick<ChatMutationSync, 'flush'>,
    private readonly time: SecureTimeService,
    private readonly guard: Guard,
  ) {
    super()
  }

  protected async execute(params: EditPrivateMessageParams): Promise<Result<void>> {
    const context = 'EditPrivateMessageUseCase'
    return flatResult(await this.guard.runAsync(() => this.edit(params), { context }))
  }

  private async edit({ localId, text, expectedRevision }: EditPrivateMessageParams): Promise<Result<void>> {
    const accountId = AccountContext.currentId
    const message = await this.messages.findByLocalId(localId)
    if (message && message.revision !== expectedRevision) {
      return failed(new ValidationFailure('chat.error.revision_conflict'))
    }
    const now = this.time.now()
    if (!message?.messageId || !isEditable(message, accountId, now) || !isPossibleText(text)) {
      return failed(new ValidationFailure())
    }
    const payload = await this.seal(message, text)
    if (!payload.ok) return payload
    const { messageId, ttlSeconds } = message
    const conversation = conversationOf(message)
    const command: EditCommand = {
      requestId: crypto.randomUUID(),
      action: 'edit',
      peerUserId: conversation.peerId,
      messageId,
      ...((ttlSeconds ?? 0) > 0 ? { timed: true } : {}),
      expectedRevision,
      value: payloadToJsonText(payload.value),
    }
    const outcome = await this.mutations.queueEdit(message, command, now)
    if (outcome === 'notEditable') return failed(new ValidationFailure('chat.error.not_editable'))
    this.sync.flush(accountId)
    return success()
  }

  /** Encrypts the text with the keys that the message names, so that everyone who could read it still can. */
  private async seal(message: PrivateMessage, text: string): Promise<Result<PayloadMessage>> {
    const { userAccountId, senderId } = message
    const payload = { ...message.payload, content: text }
    if (payload.encryptionType !== 'e2ee') return success(payload)
    const keys = keysOf(conversationOf(message), senderId, payload)
    return this.encryption.call(userAccountId, { payload, keys })
  }
}

function isEditable(message: PrivateMessage, accountId: string, now: number): boolean {
  const { userAccountId, senderId, type, expiresAt } = message
  const isOwn = userAccountId === accountId && senderId === accountId
  return isOwn && type === 'text' && (expiresAt === null || now < expiresAt)
}

const isPossibleText = (text: string) => text.trim() !== '' && text.length <= longestText
