import { MessagePosition } from '@/domain/chat/messages/message_position'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'

type Messages = readonly PrivateMessageViewModel[]

/** What has become of one message: it is new without `from`, and gone without `to`. */
export interface TimelineChange {
  /** The very object that stands in the list. */
  readonly from?: PrivateMessageViewModel
  readonly to?: PrivateMessageViewModel
}

/** A cache of sort keys, because each message is compared many times. A changed message is a new object. */
const positions = new WeakMap<PrivateMessageViewModel, Uint8Array>()

/** Below 0 when `a` stands before `b`: the newest message comes first, by the server's order. */
function compareMessages(a: PrivateMessageViewModel, b: PrivateMessageViewModel): number {
  return MessagePosition.compareKeys(positionOf(b), positionOf(a)) || b.localId - a.localId
}

/** Returns the list with the changes in it. Uses binary search, so that few messages of a long list are compared. */
export function withChanges(messages: Messages, changes: readonly TimelineChange[]): Messages {
  if (changes.length === 0) return messages
  const result = [...messages]
  for (const { from, to } of changes) {
    const place = from && findPlace(result, from)
    if (place !== undefined && to && from && compareMessages(from, to) === 0) {
      result[place] = to
      continue
    }
    if (place !== undefined) result.splice(place, 1)
    if (to) result.splice(findPlace(result, to), 0, to)
  }
  return result
}

/**
 * Returns the index of the first message that is older than the one with this id, or the list's length if there is
 * none.
 */
export function findFirstBefore(messages: Messages, messageId: string): number {
  const start = MessagePosition.key(messageId)
  return firstIndex(messages, (other) => MessagePosition.compareKeys(positionOf(other), start) < 0)
}

/** Returns a test for messages that are at least as old as the one with this id, which may be gone by now. */
export function reachesBackTo(messageId: string): (message: PrivateMessageViewModel) => boolean {
  const place = MessagePosition.key(messageId)
  return (message) => MessagePosition.compareKeys(positionOf(message), place) <= 0
}

/** Returns the index of the message, or the one at which it would be inserted. */
function findPlace(messages: Messages, message: PrivateMessageViewModel): number {
  return firstIndex(messages, (other) => compareMessages(other, message) >= 0)
}

/** Binary search for the first message that `isMeant`. All messages after it must be meant, too. */
function firstIndex(messages: Messages, isMeant: (message: PrivateMessageViewModel) => boolean): number {
  let [start, end] = [0, messages.length]
  while (start < end) {
    const middle = (start + end) >> 1
    const message = messages[middle]
    if (message && isMeant(message)) end = middle
    else start = middle + 1
  }
  return start
}

function positionOf(message: PrivateMessageViewModel): Uint8Array {
  const known = positions.get(message)
  if (known) return known
  const { messageId, sentAt } = message
  const position = MessagePosition.keyOrNull(messageId) ?? MessagePosition.provisional(sentAt)
  positions.set(message, position)
  return position
}
