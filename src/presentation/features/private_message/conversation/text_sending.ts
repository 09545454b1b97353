import { filter, map, merge } from 'rxjs'
import { plainPayload } from '@/domain/entities/private_messages/payload_message'
import {
  PrivateMessageSendFailedEvent,
  PrivateMessageSendRejectedEvent,
  PrivateMessageSendSuccessEvent,
} from '@/domain/events/private_messages/sending_events'
import type { ChatContext } from './chat_context'
import type { ChatServices } from './chat_services'
import type { OngoingActions } from './ongoing_actions'

/** Sends what was written. The message appears as soon as it is stored, like any other. */
export class TextSending {
  constructor(
    private readonly chat: ChatContext,
    private readonly actions: Pick<OngoingActions, 'stopTyping'>,
    private readonly services: Pick<ChatServices, 'sendText'>,
  ) {}

  readonly send = async (text: string): Promise<void> => {
    const { chat } = this
    const { replyingToMessage, messages, settings } = chat.state
    this.actions.stopTyping()
    chat.patch({ replyingToMessage: null, hasSentText: true })
    const stored = await this.services.sendText.call(chat.conversation.accountId, {
      receiverId: chat.conversation.peerId,
      payload: { ...plainPayload(text, settings.ttlSeconds), encryptionType: 'e2ee' },
      type: 'text',
      latestSentAt: messages[0]?.sentAt ?? null,
      replyToMessageId: replyingToMessage?.messageId ?? null,
    })
    if (stored.ok) return
    const isReplyLost = stored.failure.messageKey === 'chat.error.reply_target_deleted'
    chat.announce({ name: 'textNotSent', text, replyingToMessage: isReplyLost ? null : replyingToMessage })
    chat.tell(stored.failure)
  }
}

/** What the service says to the messages of this conversation, beyond the marks that they bear. */
export function followSendFeedback(chat: ChatContext, { events }: Pick<ChatServices, 'events'>): void {
  const feedback = merge(
    events.on(PrivateMessageSendRejectedEvent),
    events.on(PrivateMessageSendFailedEvent).pipe(
      map(({ forUserId, notice }) => notice && { forUserId, ...notice }),
      filter((notice) => notice !== null),
    ),
    events.on(PrivateMessageSendSuccessEvent).pipe(
      filter(({ conversationRequestSent }) => conversationRequestSent),
      map(({ forUserId, receiverUserId: peerUserId }) => {
        return { forUserId, peerUserId, messageKey: 'chat.request_sent' } as const
      }),
    ),
  )
  const { accountId, peerId } = chat.conversation
  chat.own(
    feedback.subscribe(({ forUserId, peerUserId, messageKey }) => {
      if (forUserId !== accountId || peerUserId !== peerId) return
      chat.announce({ name: 'sendFeedback', messageKey })
    }),
  )
}
