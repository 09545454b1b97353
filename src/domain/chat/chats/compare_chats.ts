import { MessagePosition } from '../messages/message_position'
import type { Chat } from './chat'

type Placed = Pick<
  Chat,
  'peerId' | 'hasPendingDelivery' | 'lastMessageTime' | 'lastMessageId' | 'headMessageId'
>

/** Compares two chats for `sort`: those with a pending delivery come first, then those with the latest activity. */
export function compareChats(a: Placed, b: Placed): number {
  return (
    Number(b.hasPendingDelivery) - Number(a.hasPendingDelivery) ||
    MessagePosition.compareActivity(activityOf(b), activityOf(a)) ||
    (a.peerId < b.peerId ? -1 : 1)
  )
}

const activityOf = ({ lastMessageTime: time, lastMessageId, headMessageId }: Placed) => ({
  time,
  messageId: lastMessageId ?? headMessageId,
})
