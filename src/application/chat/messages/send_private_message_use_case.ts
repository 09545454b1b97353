import type { AuthStateManager } from '@/application/account/auth_state_manager'
import type { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import { AccountContext } from '@/core/context/account_context'
import { AuthenticationFailure, ValidationFailure } from '@/core/errors/failure'
import type { Guard } from '@/core/errors/guard'
import { failed, flatResult, type Result, success } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { Conversation } from '@/domain/chat/chats/conversation'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import type { MessageType } from '@/domain/chat/messages/message_type'
import type { PayloadMessage } from '@/domain/chat/messages/payload_message'
import {
  conversationOf,
  createPrivateMessage,
  type PrivateMessage,
} from '@/domain/chat/messages/private_message'
import type { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import { createReplyStub, type ReplyMessageStub } from '@/domain/chat/messages/reply_message_stub'
import { PrivateMessageSendingEvent } from '@/domain/chat/messages/sending_events'
import { deviceTime } from '@/platform/calendar/device_time'
import { AsyncMutex } from '@/platform/promises/async_mutex'
import type { EncryptMessageUseCase } from '../encryption/encrypt_message_use_case'
import { keysOfWriter, newestKeys } from '../encryption/message_keys'

export interface SendPrivateMessageParams {
  readonly receiverId: string
  /** In plain text; `encryptionType` says whether it is to be sealed. */
  readonly payload: PayloadMessage
  readonly type: MessageType
  /** When the newest message was sent that the user sees. */
  readonly latestSentAt?: number | null
  /** When the user has sent it, if a file had to be ready first: it stands where it stood then. */
  readonly sentAt?: number
  /** The server's id of the message that is answered. */
  readonly replyToMessageId?: string | null
  /** The words that become this message, as `ConversationWords` calls them. */
  readonly wordsIds?: readonly string[]
  /** False once the conversation was cleared, and what was on its way with it. */
  readonly isWanted?: () => Promise<boolean>
}

/** Stores what the user has written, sealed. From then on it is sent, whatever happens. */
export class SendPrivateMessageUseCase extends AccountUseCase<PrivateMessage, SendPrivateMessageParams> {
  /** A reply takes more steps than the text after it, and must not be overtaken. */
  private readonly turns = new AsyncMutex()

  constructor(
    private readonly messages: PrivateMessageRepository,
    private readonly encryption: EncryptMessageUseCase,
    private readonly accounts: AuthStateManager,
    private readonly events: DomainEventPublisher,
    private readonly guard: Guard,
  ) {
    super()
  }

  protected async execute(params: SendPrivateMessageParams): Promise<Result<PrivateMessage>> {
    const context = 'SendPrivateMessageUseCase'
    const send = () => this.guard.runAsync(() => this.send(params), { context })
    return flatResult(await this.turns.synchronized(send))
  }

  private async send(params: SendPrivateMessageParams): Promise<Result<PrivateMessage>> {
    const { receiverId, type, latestSentAt, sentAt, replyToMessageId, wordsIds, isWanted } = params
    const accountId = AccountContext.currentId
    const isSignedIn = this.accounts.captureSession(accountId)
    if (!isSignedIn) return failed(new AuthenticationFailure())
    const payload = await this.seal(accountId, params)
    if (!payload.ok) return payload
    const quote = await this.quote({ accountId, peerId: receiverId }, replyToMessageId ?? null)
    if (!quote.ok) return quote
    if (isWanted && !(await isWanted())) return failed(new ValidationFailure('chat.history_cleared'))
    if (!isSignedIn()) return failed(new AuthenticationFailure())
    const message = await this.messages.add(
      createPrivateMessage({
        userAccountId: accountId,
        messageId: null,
        senderId: accountId,
        receiverId,
        type,
        payload: payload.value,
        sentAt: nextTime(latestSentAt ?? null, sentAt),
        status: 'sending',
        replyStub: quote.value,
      }),
      wordsIds,
    )
    this.events.publish(new PrivateMessageSendingEvent(message))
    return success(message)
  }

  private async seal(
    accountId: string,
    { receiverId, payload }: SendPrivateMessageParams,
  ): Promise<Result<PayloadMessage>> {
    if (payload.encryptionType !== 'e2ee') return success(payload)
    const keys = newestKeys(receiverId)
    const sealed = await this.encryption.call(accountId, { payload, keys, localOnly: true })
    // Nobody waits for a key that has to be fetched first: `SealWaitingMessageUseCase` brings it before the message goes.
    return sealed.ok ? sealed : this.encryption.call(accountId, { payload, keys: keysOfWriter(accountId) })
  }

  /** Null when the answered message is gone from this device, or can be seen no more. */
  private async quote(
    conversation: Conversation,
    messageId: string | null,
  ): Promise<Result<ReplyMessageStub | null>> {
    if (messageId === null) return success(null)
    const target = await this.messages.findByMessageId(conversation.accountId, messageId)
    const isForeign =
      target && (target.workspaceId !== null || conversationOf(target).peerId !== conversation.peerId)
    if (isForeign || !MessagePosition.keyOrNull(messageId)) {
      return failed(new ValidationFailure('chat.error.reply_target_deleted'))
    }
    const [visible] = await this.messages.getReplyTargets(conversation, [messageId])
    if (!visible) return success(null)
    const { senderId, sentAt, type: messageType, payload } = visible
    // The text stays sealed as it is, with the keys that it names.
    const stub = { messageId, senderId, sendDateTime: sentAt, messageType, value: payload }
    return success(createReplyStub(stub))
  }
}

/**
 * After all that the user sees, even when another clock is ahead of this one, and after a file that was sent before but
 * is not ready yet.
 */
function nextTime(latestSentAt: number | null, tappedAt?: number): number {
  const now = tappedAt ?? deviceTime().getTime()
  if (latestSentAt === null || now >= latestSentAt) return now + 50
  return latestSentAt + (tappedAt === undefined ? 2 : 1)
}
