import { MessagePosition } from '@/domain/chat/messages/message_position'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'

type Messages = readonly PrivateMessageViewModel[]

/** What has become of one message: it is new without `from`, and gone without `to`. */
export interface MessageChange {
  /** The very object that stands in the list. */
  readonly from?: PrivateMessageViewModel
  readonly to?: PrivateMessageViewModel
}

/** Each message is compared many times, and its place stays the same as long as it does. */
const positions = new WeakMap<PrivateMessageViewModel, Uint8Array>()

/** Below 0 when `a` stands before `b`: the newest message comes first, by the server's order. */
function compareMessages(a: PrivateMessageViewModel, b: PrivateMessageViewModel): number {
  return MessagePosition.compareKeys(positionOf(b), positionOf(a)) || b.localId - a.localId
}

/** The list with the changes in it. However long it is, only a few of its messages are looked at for each change. */
export function withChanges(messages: Messages, changes: readonly MessageChange[]): Messages {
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

/** Where the first message stands that is older than the one with this id of the server's; the end without one. */
export function findFirstBefore(messages: Messages, messageId: string): number {
  const start = MessagePosition.key(messageId)
  return firstIndex(messages, (other) => MessagePosition.compareKeys(positionOf(other), start) < 0)
}

/** Whether the message stands there where the one with this id of the server's stands or has stood, or before. */
export function reachesBackTo(messageId: string): (message: PrivateMessageViewModel) => boolean {
  const place = MessagePosition.key(messageId)
  return (message) => MessagePosition.compareKeys(positionOf(message), place) <= 0
}

/** Where the message stands, or would stand. */
function findPlace(messages: Messages, message: PrivateMessageViewModel): number {
  return firstIndex(messages, (other) => compareMessages(other, message) >= 0)
}

/** Where the list changes from messages that are not meant to those that are. */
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
