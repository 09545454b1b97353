import { filter, merge } from 'rxjs'
import { ChatMutationFailedEvent, explainRefusedChange } from '@/domain/chat/chats/chat_mutation_events'
import { PrivateMessageSendRejectedEvent } from '@/domain/chat/messages/sending_events'
import { type ChatContext, isAbout } from './chat_context'
import type { ChatServices } from './chat_services'

/** What was not sent, or refused, is there again, and its user learns why. */
export class ReturnedWords {
  constructor(
    private readonly chat: ChatContext,
    private readonly services: Pick<ChatServices, 'events' | 'words'>,
  ) {
    const { events } = services
    const refused = merge(
      events.on(PrivateMessageSendRejectedEvent),
      events.on(ChatMutationFailedEvent),
    ).pipe(filter((event) => isAbout(chat.conversation, event)))
    chat.own(
      refused.subscribe((event) => {
        if (event instanceof ChatMutationFailedEvent)
          chat.tell({ messageKey: explainRefusedChange(event.code) })
        void this.restore()
      }),
    )
    void this.restore()
  }

  /** Words that find no place in the field would seem lost. */
  readonly tellWaiting = (): void => {
    if (this.services.words.isWaiting)
      this.chat.announce({ name: 'sendFeedback', messageKey: 'chat.words_waiting' })
  }

  private async restore(): Promise<void> {
    const messageKey = await this.services.words.restore()
    if (messageKey) this.chat.announce({ name: 'sendFeedback', messageKey })
    this.tellWaiting()
  }
}
