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
import { type ChatContext, isAbout } from './chat_context'
import type { ChatServices } from './chat_services'
import type { ChatSettings } from './chat_settings'
import type { OngoingActions } from './ongoing_actions'
import type { Replies } from './replies'
import type { UnreadMessages } from './unread_messages'

/** Sends what was written. The message appears as soon as it is stored, like any other. */
export class TextSending {
  /** What sent messages answer, by their local ids: they can be refused, and are written anew then. */
  private readonly answered = new Map<number, PrivateMessageViewModel>()

  constructor(
    private readonly chat: ChatContext,
    private readonly actions: Pick<OngoingActions, 'stopTyping'>,
    private readonly settings: Pick<ChatSettings, 'timer'>,
    private readonly replies: Pick<Replies, 'take' | 'selectAgain'>,
    private readonly unread: Pick<UnreadMessages, 'answer'>,
    private readonly services: Pick<ChatServices, 'sendText' | 'events'>,
  ) {
    chat.own(
      services.events
        .on(PrivateMessageSendRejectedEvent)
        .pipe(filter((event) => isAbout(chat.conversation, event)))
        .subscribe(({ localId }) => {
          chat.announce({ name: 'textRefused' })
          replies.selectAgain(this.answered.get(localId))
        }),
    )
  }

  /** False when the words are no message, and so stand nowhere any more. */
  readonly send = async (text: string, draftId?: string): Promise<boolean> => {
    const { chat } = this
    const answered = this.replies.take()
    this.actions.stopTyping()
    const stored = await this.store(text, answered, draftId)
    if (stored.ok) {
      if (answered) this.answered.set(stored.value.id ?? -1, answered)
      void this.unread.answer()
      return true
    }
    if (stored.failure.messageKey !== 'chat.error.reply_target_deleted') this.replies.selectAgain(answered)
    chat.tell(stored.failure)
    return false
  }

  private async store(
    text: string,
    answered: PrivateMessageViewModel | null,
    draftId?: string,
  ): Promise<Result<PrivateMessage>> {
    const { accountId, peerId } = this.chat.conversation
    const timer = await this.settings.timer()
    if (!timer.ok) return timer
    return this.services.sendText.call(accountId, {
      receiverId: peerId,
      payload: { ...plainPayload(text, timer.value), encryptionType: 'e2ee' },
      type: 'text',
      latestSentAt: this.chat.state.messages[0]?.sentAt ?? null,
      replyToMessageId: answered?.messageId ?? null,
      draftId,
    })
  }
}

/** What the service says to the messages of this conversation, beyond the marks that they bear. */
export function followSendFeedback(chat: ChatContext, { events }: Pick<ChatServices, 'events'>): void {
  const feedback = merge(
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
  chat.own(
    feedback
      .pipe(filter((event) => isAbout(chat.conversation, event)))
      .subscribe(({ messageKey }) => chat.announce({ name: 'sendFeedback', messageKey })),
  )
}
