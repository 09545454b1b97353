import type { SessionCheck } from '@/application/account/auth_state_manager'
import type { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import type { PresenceCacheFactory } from '@/application/presence/presence_cache_factory'
import type { SendTransport } from '@/application/socket/send_transport'
import { SocketPushException } from '@/application/socket/socket_push_exception'
import { CryptoKeyMismatchFailure, type Failure, ValidationFailure } from '@/core/errors/failure'
import { TransportException } from '@/core/exceptions/transport_exception'
import type { TextKey } from '@/core/texts/text_table'
import type { ChatCommandRepository } from '@/domain/chat/chats/chat_command_repository'
import type { ChatMutationRepository } from '@/domain/chat/chats/chat_mutation_repository'
import type { ConversationSyncRepository } from '@/domain/chat/history/conversation_sync_repository'
import type { MessageStatus } from '@/domain/chat/messages/message_status'
import type {
  OutboundDraft,
  OutboundMessageRepository,
} from '@/domain/chat/messages/outbound_message_repository'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import {
  PrivateMessageSendFailedEvent,
  PrivateMessageSendRejectedEvent,
} from '@/domain/chat/messages/sending_events'
import { whileCurrent } from '@/platform/promises/while_current'
import type { SealWaitingMessageUseCase } from '../encryption/seal_waiting_message_use_case'
import type { AckTimeoutTracker } from './ack_timeout_tracker'
import type { ChatCooldownService } from './chat_cooldown_service'
import { sendMessagePacket } from './send_message_packet'

/** What the user is told when the service refuses a message, by the service's reason. */
const refusals: ReadonlyMap<string, TextKey> = new Map([
  ['conversation_permission_denied', 'chat.error.conversation_permission_denied'],
  ['subscription_required', 'chat.error.subscription_required'],
  ['subscription_unavailable', 'chat.error.subscription_unavailable'],
])

/** For these reasons a text message is taken back, and its text returns to the input field for the user to decide. */
const withdrawals: ReadonlySet<string> = new Set(['conversation_permission_denied', 'subscription_required'])

/** In milliseconds, before a retry after a lost connection. Otherwise, only a new connection would start the retry. */
const connectionDelay = 1_000

/** In milliseconds, before another try while the conversation is being cleared. */
const clearingDelay = 500

/**
 * In milliseconds, before another try to encrypt a message, for example after the receiver's key could not be fetched.
 */
const keyDelay = 5_000

export interface OutboundMessageServices {
  readonly messages: OutboundMessageRepository
  readonly mutations: Pick<ChatMutationRepository, 'hidden'>
  readonly commands: Pick<ChatCommandRepository, 'hasUnresolvedControl'>
  readonly conversations: Pick<ConversationSyncRepository, 'databaseNamespace'>
  readonly sealing: Pick<SealWaitingMessageUseCase, 'call'>
  readonly transport: SendTransport
  readonly presence: Pick<PresenceCacheFactory, 'forAccount'>
  readonly cooldowns: ChatCooldownService
  readonly acks: AckTimeoutTracker
  readonly events: DomainEventPublisher
}

/**
 * - `settled`: there is nothing left to do here.
 * - `waiting`: the message still has to be sent, after the delay (in milliseconds).
 * - `unknown`: the message was sent, but may not have arrived.
 */
export type SendOutcome =
  { readonly is: 'settled' } | { readonly is: 'unknown' } | { readonly is: 'waiting'; readonly delay: number }

/**
 * Sends one message, once. It is marked as sent before the first byte leaves. So a message that may have arrived is not
 * sent again until the service has said that it did not arrive.
 */
export class OutboundMessageProcessor {
  constructor(private readonly services: OutboundMessageServices) {}

  async process(message: PrivateMessage, isSignedIn: SessionCheck): Promise<SendOutcome> {
    const { messages, commands, cooldowns, conversations, acks, presence, transport } = this.services
    const still = whileCurrent(isSignedIn)
    const { id: localId, userAccountId: accountId, receiverId: peerId } = message
    if (localId === null) return { is: 'settled' }
    const draft = { accountId, peerId, localId }

    const cooldown = await still(cooldowns.remainingMs(accountId, 'send'))
    if (cooldown > 0) return { is: 'waiting', delay: cooldown }
    // A clearing is still on its way to the server. It would clear this message too, if the message arrived before it.
    if (await still(commands.hasUnresolvedControl(draft))) return { is: 'waiting', delay: clearingDelay }
    if (await still(this.quotesWhatIsGone(message, draft))) {
      const notice = { peerUserId: peerId, messageKey: 'chat.error.reply_target_deleted' } as const
      if (await messages.failWithoutQuote(draft)) this.tellFailure(draft, notice)
      return { is: 'settled' }
    }
    const sealed = await still(this.services.sealing.call(message))
    if (!sealed.ok) return this.cannotSeal(draft, sealed.failure)
    if (!sealed.value) return { is: 'settled' }
    const namespace = await still(conversations.databaseNamespace(accountId))
    const packet = sendMessagePacket(sealed.value, namespace)
    if ((await still(messages.claimOutboundSend(draft))) !== 'claimed') return { is: 'settled' }
    acks.track(accountId)
    const isBlocked = presence.forAccount(accountId).beginBlockCheck(peerId)
    try {
      await still(transport.send(packet))
      return { is: 'settled' }
    } catch (error) {
      if (error instanceof TransportException) {
        // The message has not left the device.
        await still(messages.transitionOutboundDraft(draft, 'sentToServer', 'sending'))
        return { is: 'waiting', delay: connectionDelay }
      }
      if (!(error instanceof SocketPushException)) throw error
      if (error.outcomeUnknown) return { is: 'unknown' }
      return error.retryableRejection
        ? this.postpone(draft, error.retryAfterMs)
        : this.refused(message, draft, error.reason, isBlocked)
    }
  }

  /** Handles a message that cannot be encrypted for its receiver: it fails, or waits if the key may still come. */
  private async cannotSeal(draft: OutboundDraft, failure: Failure): Promise<SendOutcome> {
    const isRefused = failure instanceof ValidationFailure || failure instanceof CryptoKeyMismatchFailure
    if (!isRefused) return { is: 'waiting', delay: keyDelay }
    const hasNoKey = failure.messageKey === 'errors.identity_not_found'
    const messageKey = hasNoKey ? 'chat.error.peer_not_signed_in' : failure.messageKey
    await this.fail(draft, 'sending', { peerUserId: draft.peerId, messageKey })
    return { is: 'settled' }
  }

  private async quotesWhatIsGone({ replyStub }: PrivateMessage, draft: OutboundDraft): Promise<boolean> {
    return Boolean(replyStub?.messageId) && this.services.mutations.hidden(draft, replyStub?.messageId ?? '')
  }

  /** Handles the answer of a busy service: the message is sent after the pause by itself, so the user is not told. */
  private async postpone(draft: OutboundDraft, retryAfterMs: number | null): Promise<SendOutcome> {
    const { messages, cooldowns } = this.services
    await cooldowns.record(draft.accountId, 'send', retryAfterMs)
    await messages.transitionOutboundDraft(draft, 'sentToServer', 'sending')
    return { is: 'waiting', delay: await cooldowns.remainingMs(draft.accountId, 'send') }
  }

  private async refused(
    { type }: PrivateMessage,
    draft: OutboundDraft,
    reason: string,
    isBlocked: () => boolean,
  ): Promise<SendOutcome> {
    if (reason === 'blocked') isBlocked()
    const messageKey = refusals.get(reason)
    // A text can return to the input field, but a file exists only in its message.
    if (messageKey && type === 'text' && withdrawals.has(reason)) await this.withdraw(draft, messageKey)
    else await this.fail(draft, 'sentToServer', messageKey ? { peerUserId: draft.peerId, messageKey } : null)
    return { is: 'settled' }
  }

  /** Marks the message as failed. The user can then send it again. */
  private async fail(
    draft: OutboundDraft,
    expected: MessageStatus,
    notice: PrivateMessageSendFailedEvent['notice'],
  ): Promise<void> {
    const { messages } = this.services
    if (await messages.transitionOutboundDraft(draft, expected, 'failed')) this.tellFailure(draft, notice)
  }

  private tellFailure(
    { accountId, localId }: OutboundDraft,
    notice: PrivateMessageSendFailedEvent['notice'],
  ): void {
    this.services.events.publish(new PrivateMessageSendFailedEvent(accountId, [localId], notice))
  }

  private async withdraw(draft: OutboundDraft, messageKey: TextKey): Promise<void> {
    const { messages, events } = this.services
    const { accountId, peerId, localId } = draft
    if (!(await messages.rejectOptimisticSend(draft, messageKey))) return
    events.publish(new PrivateMessageSendRejectedEvent(accountId, peerId, localId, messageKey))
  }
}
