/*
 * Edits and deletes stored messages and tells both people about it. Both exported functions change
 * the conversation first and then hand the change to `record`, which logs it and sends it out, so
 * a refused edit leaves no trace. The log also serves as a memory: `editMessage` looks there for
 * deletions, because a deleted message is gone from the conversation itself.
 */
import { PushRefusal } from '../../frame/chat_socket.ts'
import type { Frame } from '../../frame/service.ts'
import type { Listener } from '../../frame/socket_connection.ts'
import { describeChange, keepChange } from './change_log.ts'
import { conversationBetween, findMessage } from './conversations.ts'
import { isOver, isTimed, type MessageChange } from './message.ts'
import { timeId } from './time_id.ts'

/** Replaces the text of a message. Refuses everybody but its sender. */
export function editMessage(
  frame: Frame,
  [userId, peerId]: [string, string],
  { messageId, expectedRevision, value }: { messageId: string; expectedRevision: number; value: string },
  cause?: Listener,
): MessageChange {
  const conversation = conversationBetween(frame.state, userId, peerId)
  const message = findMessage(conversation, messageId)
  const isDeleted = conversation.changes.some((one) => one.messageId === messageId && one.action === 'delete')
  // Comes before the next check, where a deleted message would be missing and be refused as
  // `not_editable` instead.
  if (isDeleted) throw new PushRefusal({ reason: 'message_deleted' })
  if (message?.senderId !== userId || message.type !== 'text' || isOver(message, frame.now())) {
    throw new PushRefusal({ reason: 'not_editable' })
  }
  // If two devices both edit revision 3, the first edit makes it 4 and the second is refused, so
  // it can't overwrite a text that it did not know.
  if (message.revision !== expectedRevision) throw new PushRefusal({ reason: 'revision_conflict' })

  const editedAt = frame.now()
  Object.assign(message, { value, editedAt, revision: expectedRevision + 1 })
  const edit = { messageRevision: message.revision, value, editedAt }
  return record(frame, [userId, peerId], { action: 'edit', messageId, ...edit }, isTimed(message), cause)
}

/** Deletes a message for both people. Deleting it again does no harm. */
export function deleteMessage(
  frame: Frame,
  [userId, peerId]: [string, string],
  messageId: string,
  cause?: Listener,
): MessageChange {
  const conversation = conversationBetween(frame.state, userId, peerId)
  const message = findMessage(conversation, messageId)
  // `newestId` stays as it is, so the conversation keeps its place on the list. If nothing was
  // found, `message` is undefined and the filter removes nothing.
  conversation.messages = conversation.messages.filter((one) => one !== message)
  const timed = message !== undefined && isTimed(message)
  return record(frame, [userId, peerId], { action: 'delete', messageId }, timed, cause)
}

/** Stores a change for devices that are offline, and sends it to the others. */
function record(
  { state, socket, now }: Frame,
  [userId, peerId]: [string, string],
  given: Omit<MessageChange, 'id' | 'actorUserId'>,
  timed: boolean,
  cause?: Listener,
): MessageChange {
  const conversation = conversationBetween(state, userId, peerId)
  const id = timeId(now(), conversation.changes.at(-1)?.id)
  const change = { id, actorUserId: userId, ...given }
  // Earlier changes of the same message are dropped. Each edit carries the whole text, so edits to
  // revisions 1 and 2 followed by a deletion leave just the deletion.
  const others = conversation.changes.filter(({ messageId }) => messageId !== given.messageId)
  conversation.changes = keepChange(others, change)

  for (const [forUserId, peerUserId] of [
    [userId, peerId],
    [peerId, userId],
  ] as const) {
    const event = { forUserId, peerUserId, events: [describeChange(change)] }
    if (timed) socket.send(forUserId, 'chat.mutation.timed', { ...event, timedDeliveryVerified: true }, cause)
    else socket.send(forUserId, 'chat.mutations', event, cause)
  }
  return change
}
