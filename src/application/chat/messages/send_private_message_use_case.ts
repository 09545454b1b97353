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
  /** In plain text; `encryptionType` says whether it is to be encrypted. */
  readonly payload: PayloadMessage
  readonly type: MessageType
  /** When the newest message on the user's screen was sent; null if there is none. */
  readonly latestSentAt?: number | null
  /** For a file that had to be processed first: when the user has sent it. The message is placed by this time. */
  readonly sentAt?: number
  /** The server's id of the message that is answered. */
  readonly replyToMessageId?: string | null
  /** The ids that the text of this message has in `ConversationWords`. */
  readonly wordsIds?: readonly string[]
  /** Returns false if the conversation was cleared meanwhile. The message is then not stored. */
  readonly isWanted?: () => Promise<boolean>
}

/** Encrypts and stores a new message. `OutboundQueue` then sends it, even after a restart. */
export class SendPrivateMessageUseCase extends AccountUseCase<PrivateMessage, SendPrivateMessageParams> {
  /** Stores one message at a time. Otherwise, a text could overtake the reply before it, which takes more steps. */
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
    // While its conversation is being cleared, the message waits here, and not in its turn: others would wait with it.
    await params.isWanted?.()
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
    // A missing key is fetched by `SealWaitingMessageUseCase` before sending, so the user does not wait for it here.
    return sealed.ok ? sealed : this.encryption.call(accountId, { payload, keys: keysOfWriter(accountId) })
  }

  /**
   * Returns the quote of the answered message; null if there is none, or if it is not on this device any more, or
   * hidden.
   */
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
    // The quoted text stays encrypted as it is, with the keys that it names.
    const stub = { messageId, senderId, sendDateTime: sentAt, messageType, value: payload }
    return success(createReplyStub(stub))
  }
}

/**
 * Returns the time of a new message. It comes after all messages on the user's screen, even if another device's clock
 * is ahead, and after a file that was sent earlier but is not ready yet.
 */
function nextTime(latestSentAt: number | null, tappedAt?: number): number {
  const now = tappedAt ?? deviceTime().getTime()
  if (latestSentAt === null || now >= latestSentAt) return now + 50
  return latestSentAt + (tappedAt === undefined ? 2 : 1)
}
