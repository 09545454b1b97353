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
  /** The message at which the page continues. An empty text stands for none. */
  cursorMessageId: (value, name) => (value === '' ? null : readTimeId(value, name)),
  /** The client already has the messages up to this one. */
  fromMessageId: nullable(readTimeId),
  /** The newest message at the time when the client began to load newer messages. */
  snapshotUpperMessageId: nullable(readTimeId),
  clientKeyNamespace: uuid,
  pageIndex: whole,
  // There is no field for a continuation token, because the answers never contain one.
  limit: whole,
  sendDateTime: oneOf(0),
})

type Request = ReturnType<typeof requestFields>

/** How many earlier messages the first page of newer ones repeats, to show that there is no gap before it. */
const overlap = 10

/** Sends the ordinary (not timed) messages of a conversation, in pages. */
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

/** Returns a page of newer messages, up to the one that was the newest when the client began. */
function newer(all: Message[], request: Request) {
  const { cursorMessageId, fromMessageId, limit } = request
  const newest = all.at(-1)?.id
  // If there is nothing newer, the client's last message counts as the newest one, even if it was deleted.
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

/** Returns messages before the cursor, or the newest ones. Stops at those that the client already has. */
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

/** Returns the index of a message, or the one that it would have. */
function placeOf(all: Message[], id: string | null): number {
  const after = placeAfter(all, id)
  return id !== null && all[after - 1]?.id === id ? after - 1 : after
}
