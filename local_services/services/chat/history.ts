import { PushRefusal } from '../../frame/chat_socket.ts'
import { fields, nullable, oneOf, text, uuid, whole } from '../../frame/fields.ts'
import type { Service } from '../../frame/service.ts'
import { hasBlocked } from './blocks.ts'
import { conversationBetween, ordinaryMessagesFor } from './conversations.ts'
import { type Message, recallMessage } from './message.ts'
import { isLater, placeAfter, readTimeId } from './time_id.ts'

const requestFields = fields({
  sessionId: text,
  peerUserId: text,
  mode: oneOf('latest', 'forward', 'backward', 'jump', 'catchup', 'history'),
  /** Where the client stands; empty when it stands nowhere. */
  cursorMessageId: (value, name) => (value === '' ? null : readTimeId(value, name)),
  /** The end of what the client already has below. */
  fromMessageId: nullable(readTimeId),
  /** The newest message when a walk forward began. */
  snapshotUpperMessageId: nullable(readTimeId),
  clientKeyNamespace: uuid,
  pageIndex: whole,
  // No continuation token: none is given out here, so none can come back.
  limit: whole,
  sendDateTime: oneOf(0),
})

type Request = ReturnType<typeof requestFields>

/** Messages that a walk forward repeats, to show that nothing lies between them and the new ones. */
const overlap = 10

/** The ordinary messages of a conversation, in pages. */
export const history: Service = {
  path: '/chat/api',
  start(_http, { state, socket }) {
    socket.on('sync.history.messages.request', ({ userId, connection, read, accept }) => {
      const request = read(requestFields)
      const { sessionId, peerUserId, mode, clientKeyNamespace, pageIndex } = request
      if (hasBlocked(state, peerUserId, userId)) throw new PushRefusal({ reason: 'sync_blocked' })
      const all = ordinaryMessagesFor(conversationBetween(state, userId, peerUserId), userId)
      const { messages, ...page } = mode === 'forward' ? newer(all, request) : older(all, request)
      accept()
      connection.send('sync.history.messages.response', {
        sessionId,
        forUserId: userId,
        peerUserId,
        mode,
        clientKeyNamespace,
        pageIndex,
        messages: messages.map((message) => recallMessage(message, userId)),
        fromMessageId: request.fromMessageId,
        continuationToken: null,
        scanIncomplete: false,
        ...page,
      })
    })
  },
}

/** Upwards from what the client has, to what was the newest message when the walk began. */
function newer(all: Message[], request: Request) {
  const { cursorMessageId, fromMessageId, limit } = request
  const newest = all.at(-1)?.id
  // What the client has may have been deleted since; the walk then ends where the client stands.
  const top = newest && isLater(newest, fromMessageId) ? newest : fromMessageId
  const snapshotUpperMessageId = request.snapshotUpperMessageId ?? top

  const start = placeAfter(all, cursorMessageId ?? fromMessageId)
  const end = placeAfter(all, snapshotUpperMessageId)
  const page = all.slice(start, Math.min(end, start + limit))
  const hasMore = start + page.length < end
  const known = cursorMessageId === null ? all.slice(0, placeOf(all, fromMessageId)).slice(-overlap) : []
  return {
    messages: [...known, ...page],
    overlapMessageIds: known.map(({ id }) => id),
    beforeMessageId: null,
    snapshotUpperMessageId,
    hasMore,
    nextCursorMessageId: hasMore ? page.at(-1)?.id : null,
  }
}

/** Downwards from the cursor or the newest message, to the first one or to what the client has below. */
function older(all: Message[], { cursorMessageId, fromMessageId, limit }: Request) {
  const end = cursorMessageId === null ? all.length : placeOf(all, cursorMessageId)
  const bottom = placeAfter(all, fromMessageId)
  const messages = all.slice(Math.max(bottom, end - limit), end)
  const hasMore = end - messages.length > bottom
  return {
    messages,
    overlapMessageIds: [],
    beforeMessageId: cursorMessageId,
    snapshotUpperMessageId: cursorMessageId === null ? (all.at(-1)?.id ?? null) : null,
    hasMore,
    nextCursorMessageId: hasMore ? messages[0]?.id : null,
  }
}

/** The place of a message, or the one that it would have. */
function placeOf(all: Message[], id: string | null): number {
  const after = placeAfter(all, id)
  return id !== null && all[after - 1]?.id === id ? after - 1 : after
}
