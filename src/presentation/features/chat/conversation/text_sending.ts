import { filter, map, merge } from 'rxjs'
import type { Result } from '@/core/errors/result'
import { plainPayload } from '@/domain/chat/messages/payload_message'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import {
  PrivateMessageSendFailedEvent,
  PrivateMessageSendRejectedEvent,
  PrivateMessageSendSuccessEvent,
} from '@/domain/chat/messages/sending_events'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import type { ChatContext } from './chat_context'
import type { ChatServices } from './chat_services'
import type { ChatSettings } from './chat_settings'
import type { OngoingActions } from './ongoing_actions'
import type { Replies } from './replies'
import type { UnreadMessages } from './unread_messages'

interface Words {
  readonly text: string
  readonly replyingToMessage: PrivateMessageViewModel | null
}

/** Sends what was written. The message appears as soon as it is stored, like any other. */
export class TextSending {
  /** By the local ids of their messages: the service can take these back, and then they are nowhere else. */
  private readonly words = new Map<number, Words>()

  constructor(
    private readonly chat: ChatContext,
    private readonly actions: Pick<OngoingActions, 'stopTyping'>,
    private readonly settings: Pick<ChatSettings, 'timer'>,
    private readonly replies: Pick<Replies, 'take'>,
    private readonly unread: Pick<UnreadMessages, 'answer'>,
    private readonly services: Pick<ChatServices, 'sendText' | 'events'>,
  ) {
    const refused = services.events.on(PrivateMessageSendRejectedEvent)
    chat.own(refused.subscribe(({ localId }) => this.giveBack(this.words.get(localId))))
  }

  readonly send = async (text: string, draftId?: string): Promise<void> => {
    const { chat } = this
    const replyingToMessage = this.replies.take()
    this.actions.stopTyping()
    const stored = await this.store({ text, replyingToMessage }, draftId)
    if (stored.ok) {
      this.words.set(stored.value.id ?? -1, { text, replyingToMessage })
      void this.unread.answer()
      return
    }
    const isReplyLost = stored.failure.messageKey === 'chat.error.reply_target_deleted'
    this.giveBack({ text, replyingToMessage: isReplyLost ? null : replyingToMessage })
    chat.tell(stored.failure)
  }

  private async store({ text, replyingToMessage }: Words, draftId?: string): Promise<Result<PrivateMessage>> {
    const { accountId, peerId } = this.chat.conversation
    const timer = await this.settings.timer()
    if (!timer.ok) return timer
    return this.services.sendText.call(accountId, {
      receiverId: peerId,
      payload: { ...plainPayload(text, timer.value), encryptionType: 'e2ee' },
      type: 'text',
      latestSentAt: this.chat.state.messages[0]?.sentAt ?? null,
      replyToMessageId: replyingToMessage?.messageId ?? null,
      draftId,
    })
  }

  private giveBack(words: Words | undefined): void {
    if (words) this.chat.announce({ name: 'textNotSent', ...words })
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
