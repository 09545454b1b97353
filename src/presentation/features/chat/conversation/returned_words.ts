import { auditTime, type BehaviorSubject, filter, merge } from 'rxjs'
import { ChatMutationFailedEvent, explainRefusedChange } from '@/domain/chat/chats/chat_mutation_events'
import { PrivateMessageSendRejectedEvent } from '@/domain/chat/messages/sending_events'
import { type ChatContext, isOfConversation } from './chat_context'
import type { ChatServices } from './chat_services'

/** Puts texts that were refused, or not sent, back into the text field once it is free, and tells the user why. */
export function followReturnedWords(
  chat: ChatContext,
  isFieldFree: BehaviorSubject<boolean>,
  { events, words }: Pick<ChatServices, 'events' | 'words'>,
): void {
  const restore = async () => {
    const messageKey = await words.restore()
    if (messageKey) chat.announce({ name: 'sendFeedback', messageKey })
  }
  const refused = merge(events.on(PrivateMessageSendRejectedEvent), events.on(ChatMutationFailedEvent)).pipe(
    filter((event) => isOfConversation(chat.conversation, event)),
  )
  chat.own(
    refused.subscribe((event) => {
      if (event instanceof ChatMutationFailedEvent)
        chat.tell({ messageKey: explainRefusedChange(event.code) })
      void restore()
    }),
  )

  const changes = merge(isFieldFree, words.changes)
  chat.own(changes.pipe(filter(() => isFieldFree.value)).subscribe(() => words.fill()))

  // Tells the user that a text is waiting for the field to be free. It would seem lost otherwise.
  let isTold = false
  const tellWaiting = () => {
    const { editing, clearingHistory } = chat.state
    const isEditWaiting =
      !isFieldFree.value &&
      !clearingHistory &&
      words.edits.some(({ localId }) => localId !== editing?.message.localId)
    const isWaiting = words.isWaiting || isEditWaiting
    const isTaken = editing !== null || words.hasDraft
    if (isWaiting && isTaken && !isTold)
      chat.announce({ name: 'sendFeedback', messageKey: 'chat.words_waiting' })
    isTold = isWaiting && (isTold || isTaken)
  }
  void restore().then(() => {
    // Starts only now, so that the user first learns why a text was refused.
    chat.own(changes.pipe(auditTime(0)).subscribe(tellWaiting))
  })
}
