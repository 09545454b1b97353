import { filter, map, merge } from 'rxjs'
import type { Result } from '@/core/errors/result'
import { plainPayload } from '@/domain/chat/messages/payload_message'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import {
  PrivateMessageSendFailedEvent,
  PrivateMessageSendSuccessEvent,
} from '@/domain/chat/messages/sending_events'
import { type ChatContext, isOfConversation } from './chat_context'
import type { ChatServices } from './chat_services'
import type { ChatSettings } from './chat_settings'
import type { OngoingActions } from './ongoing_actions'
import type { UnreadMessages } from './unread_messages'

/** Sends what was written. The message appears as soon as it is stored, like any other. */
export class TextSending {
  constructor(
    private readonly chat: ChatContext,
    private readonly actions: Pick<OngoingActions, 'stopTyping'>,
    private readonly settings: Pick<ChatSettings, 'timer'>,
    private readonly unread: Pick<UnreadMessages, 'answer'>,
    private readonly services: Pick<ChatServices, 'sendText' | 'words' | 'recordings'>,
  ) {}

  readonly send = async (text: string): Promise<void> => {
    const { words } = this.services
    const { ids, answers } = words.send(text)
    this.actions.stopTyping()
    const stored = await this.store(text, answers, ids)
    if (stored.ok) {
      words.remove(ids)
      void this.unread.answer()
      return
    }
    words.giveBack(ids)
    this.chat.tell(stored.failure)
  }

  private async store(
    text: string,
    replyToMessageId: string | null,
    wordsIds: readonly string[],
  ): Promise<Result<PrivateMessage>> {
    const { accountId, peerId } = this.chat.conversation
    const { recordings, sendText } = this.services
    const clearing = recordings.clearingEnded(this.chat.conversation)
    const timer = await this.settings.timer()
    await clearing
    if (!timer.ok) return timer
    return sendText.call(accountId, {
      receiverId: peerId,
      payload: { ...plainPayload(text, timer.value), encryptionType: 'e2ee' },
      type: 'text',
      latestSentAt: this.chat.state.messages[0]?.sentAt ?? null,
      replyToMessageId,
      wordsIds,
    })
  }
}

/** Tells the user what became of sent messages, as far as their status icons do not show it. */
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
      .pipe(filter((event) => isOfConversation(chat.conversation, event)))
      .subscribe(({ messageKey }) => chat.announce({ name: 'sendFeedback', messageKey })),
  )
}
