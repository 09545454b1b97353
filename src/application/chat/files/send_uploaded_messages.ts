import type { Subscription } from 'rxjs'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import { localMessageIdOf } from '@/domain/media/file_operation'
import type { MessageFileServices } from './message_file_services'

/** A message with a file goes when the file has arrived, and not before. */
export function sendUploadedMessages(
  { transfers, messages, guard }: Pick<MessageFileServices, 'transfers' | 'messages' | 'guard'>,
  enqueue: (message: PrivateMessage) => void,
): Subscription {
  return transfers.progress.subscribe(({ key, accountId, isCompleted, isCurrent }) => {
    const localId = localMessageIdOf(key)
    if (!isCompleted || localId === null || !isCurrent?.()) return
    void guard.runBoundary(async () => {
      const message = await messages.findByLocalId(localId)
      if (message?.userAccountId === accountId && isCurrent()) enqueue(message)
    }, 'sendUploadedMessages')
  })
}
