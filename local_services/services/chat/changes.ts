import { PushRefusal } from '../../frame/chat_socket.ts'
import { fields, oneOf, optional, text, uuid, variants, whole } from '../../frame/fields.ts'
import { once } from '../../frame/once.ts'
import type { Frame, Service } from '../../frame/service.ts'
import type { Listener } from '../../frame/socket_connection.ts'
import { conversationBetween, findMessage, ordinaryMessagesFor } from './conversations.ts'
import { bodyText, isOver, isTimed } from './message.ts'
import { placeAfter, readTimeId, timeId } from './time_id.ts'

/** What became of one message after it was sent. */
export interface MessageChange {
  readonly id: string
  readonly action: 'edit' | 'delete'
  readonly messageId: string
  readonly actorUserId: string
  readonly messageRevision?: number
  readonly value?: string
  readonly editedAt?: number
}

/** A conversation that lost everything up to a message, and perhaps its place on the list. */
interface ConversationChange {
  readonly id: string
  readonly action: 'clear' | 'deleteConversation'
  readonly peerUserId: string
  readonly boundary: string
}

const command = { requestId: uuid, peerUserId: text }

const commandFields = variants('action', {
  edit: fields({
    ...command,
    action: oneOf('edit'),
    messageId: readTimeId,
    expectedRevision: whole,
    value: bodyText,
    timed: optional(oneOf(true)),
  }),
  delete: fields({
    ...command,
    action: oneOf('delete'),
    messageId: readTimeId,
    timed: optional(oneOf(true)),
  }),
  clear: fields({ ...command, action: oneOf('clear'), scope: oneOf('everyone') }),
  deleteConversation: fields({
    ...command,
    action: oneOf('deleteConversation'),
    scope: oneOf('everyone', 'me'),
  }),
})

/** Clients give up after twenty pages, so no more changes are kept. */
const pageSize = 500
const changesKept = 20 * pageSize

const describe = ({ id, ...change }: MessageChange | ConversationChange) => ({ eventId: id, ...change })

/** The sender's new text for a message. */
export function editMessage(
  frame: Frame,
  [userId, peerId]: [string, string],
  { messageId, expectedRevision, value }: { messageId: string; expectedRevision: number; value: string },
  cause?: Listener,
): MessageChange {
  const conversation = conversationBetween(frame.state, userId, peerId)
  const message = findMessage(conversation, messageId)
  const isDeleted = conversation.changes.some((one) => one.messageId === messageId && one.action === 'delete')
  if (isDeleted) throw new PushRefusal({ reason: 'message_deleted' })
  if (message?.senderId !== userId || message.type !== 'text' || isOver(message, frame.now())) {
    throw new PushRefusal({ reason: 'not_editable' })
  }
  if (message.revision !== expectedRevision) throw new PushRefusal({ reason: 'revision_conflict' })

  const editedAt = frame.now()
  Object.assign(message, { value, editedAt, revision: expectedRevision + 1 })
  const edit = { messageRevision: message.revision, value, editedAt }
  return record(frame, [userId, peerId], { action: 'edit', messageId, ...edit }, isTimed(message), cause)
}

/** Takes a message away from both people. One that is gone already stays gone. */
export function deleteMessage(
  frame: Frame,
  [userId, peerId]: [string, string],
  messageId: string,
  cause?: Listener,
): MessageChange {
  const conversation = conversationBetween(frame.state, userId, peerId)
  const message = findMessage(conversation, messageId)
  conversation.messages = conversation.messages.filter((one) => one !== message)
  const timed = message !== undefined && isTimed(message)
  return record(frame, [userId, peerId], { action: 'delete', messageId }, timed, cause)
}

/** Keeps a change for devices that are away, and tells the others. */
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
  const others = conversation.changes.filter(({ messageId }) => messageId !== given.messageId)
  conversation.changes = [...others, change].slice(-changesKept)

  for (const [forUserId, peerUserId] of [
    [userId, peerId],
    [peerId, userId],
  ] as const) {
    const event = { forUserId, peerUserId, events: [describe(change)] }
    if (timed) socket.send(forUserId, 'chat.mutation.timed', { ...event, timedDeliveryVerified: true }, cause)
    else socket.send(forUserId, 'chat.mutations', event, cause)
  }
  return change
}

const conversationChangesIn = (state: Frame['state']) =>
  state.table<ConversationChange[]>('conversation_changes')

/** Clears a conversation up to its newest message. The answer is the change on the user's own side. */
function clearConversation(
  { state, socket, now }: Frame,
  [userId, peerId]: [string, string],
  { action, scope }: { action: ConversationChange['action']; scope: 'everyone' | 'me' },
  cause: Listener,
): ConversationChange {
  const conversation = conversationBetween(state, userId, peerId)
  conversation.newestId ??= timeId(now())
  const boundary = conversation.newestId
  if (scope === 'everyone') {
    conversation.messages = []
    conversation.changes = []
  }

  const clearFor = (forUserId: string, peerUserId: string) => {
    conversation.cleared[forUserId] = boundary
    if (action === 'deleteConversation') conversation.removed[forUserId] = boundary
    const changes = conversationChangesIn(state).get(forUserId) ?? []
    const change = { id: timeId(now(), changes.at(-1)?.id), action, peerUserId, boundary }
    conversationChangesIn(state).set(forUserId, [...changes, change].slice(-changesKept))
    socket.send(forUserId, 'chat.conversation.changes', { forUserId, events: [describe(change)] }, cause)
    return change
  }
  if (scope === 'everyone') clearFor(peerId, userId)
  return clearFor(userId, peerId)
}

/** Edits, deletions and clearings: done on command, and told again to whoever was away. */
export const changes: Service = {
  path: '/chat/api',
  start(_http, frame) {
    const { state, socket } = frame

    socket.on('chat.mutate', ({ userId, connection, read, accept }) => {
      const request = read(commandFields)
      const { requestId, peerUserId } = request
      const people: [string, string] = [userId, peerUserId]
      const change = once({ state, userId, key: requestId, request }, () => {
        if (request.action === 'edit') {
          return editMessage(frame, people, request, connection)
        }
        if (request.action === 'delete') {
          return deleteMessage(frame, people, request.messageId, connection)
        }
        return clearConversation(frame, people, request, connection)
      })
      accept()
      const isTimedEdit = request.action === 'edit' && request.timed
      // Nobody waits for the result of a timed deletion.
      if (request.action === 'delete' && request.timed) return
      connection.send('chat.mutation.result', {
        forUserId: userId,
        requestId,
        peerUserId,
        events: [describe(change)],
        ...(isTimedEdit && { timedLive: true }),
      })
    })

    const replayFields = {
      sessionId: uuid,
      afterEventId: optional(readTimeId),
      continuation: optional(readTimeId),
    }

    socket.on('chat.mutations.request', ({ userId, connection, read, accept }) => {
      const { sessionId, peerUserId, includeHistoryHead, ...place } = read(
        fields({ ...replayFields, peerUserId: text, includeHistoryHead: optional(oneOf(true)) }),
      )
      const conversation = conversationBetween(state, userId, peerUserId)
      const head = ordinaryMessagesFor(conversation, userId).at(-1)
      accept()
      connection.send('chat.mutations.response', {
        sessionId,
        forUserId: userId,
        peerUserId,
        ...pageOf(conversation.changes, place),
        ...(includeHistoryHead && { historyHead: head ? { messageId: head.id } : null }),
      })
    })

    socket.on('chat.conversation.changes.request', ({ userId, connection, read, accept }) => {
      const { sessionId, ...place } = read(fields(replayFields))
      accept()
      connection.send('chat.conversation.changes.response', {
        sessionId,
        forUserId: userId,
        ...pageOf(conversationChangesIn(state).get(userId) ?? [], place),
      })
    })
  },
}

function pageOf(
  all: (MessageChange | ConversationChange)[],
  { afterEventId, continuation }: { afterEventId?: string; continuation?: string },
) {
  const start = placeAfter(all, continuation ?? afterEventId)
  const events = all.slice(start, start + pageSize)
  const hasMore = start + events.length < all.length
  return { events: events.map(describe), hasMore, ...(hasMore && { nextEventId: events.at(-1)?.id }) }
}
