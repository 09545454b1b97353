import { MessagePosition } from '../messages/message_position'
import type { Chat } from './chat'

type Placed = Pick<
  Chat,
  'peerId' | 'hasPendingDelivery' | 'lastMessageTime' | 'lastMessageId' | 'headMessageId'
>

/** The order of the chat list, for `sort`: what waits for this device first, then the newest. */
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
