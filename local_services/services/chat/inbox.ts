/*
 * Answers requests over the chat socket with which a client builds its conversation list page by
 * page and fills in the rows. The handlers slice the sorted list of conversations, and `describe`
 * turns one conversation into a row as the asking user and device see it. Pages continue from the
 * id of the last row's newest message rather than from an index. Nothing is kept here between
 * requests: conversations and delivery marks live in the shared state.
 */
import { fields, list, nullable, oneOf, optional, text, truth, uuid, variants } from '../../frame/fields.ts'
import type { Service } from '../../frame/service.ts'
import { type Conversation, conversationBetween, listedConversations, messagesFor } from './conversations.ts'
import { type Device, deviceOf } from './devices.ts'
import { isOver, isTimed } from './message.ts'
import { isLater, readTimeId, timeOf } from './time_id.ts'

const upTo30 = list(text, 30)
/** The newest message of the last conversation on the previous page; null for the first page. */
const cursor = nullable(readTimeId)

const requestFields = variants('operation', {
  window: fields({ requestId: uuid, operation: oneOf('window'), cursor, includePreviews: truth }),
  identity: fields({ requestId: uuid, operation: oneOf('identity'), cursor }),
  previews: fields({
    requestId: uuid,
    operation: oneOf('previews'),
    peers: upTo30,
    previewContinuation: optional(fields({ cursor: text, snapshot: text })),
  }),
})

const windowSize = 100
const previewsAtOnce = 30

/** The list of a user's conversations, with what is needed to show it. */
export const inbox: Service = {
  path: '/chat/api',
  start(_http, { state, socket, now }) {
    /** Returns the conversations after the cursor. */
    const listed = (userId: string, after: string | null) =>
      listedConversations(state, userId).filter(({ newestId }) => after === null || isLater(after, newestId))

    // The peer may be one with whom there is no conversation yet. `conversationBetween` then
    // stores an empty one, which stays off the list because its `newestId` is null.
    const previewer = (userId: string, device: Device) => (peerId: string) =>
      describe(conversationBetween(state, userId, peerId), { userId, peerId, device, now: now() })

    socket.on('inbox.reconcile.request', ({ userId, connection, read, accept }) => {
      const { requestId, operation, ...request } = read(requestFields)
      const preview = previewer(userId, deviceOf(state, connection, now()))
      const answer = { requestId, forUserId: userId, operation }
      const event = 'inbox.reconcile.response'
      accept()
      if ('peers' in request) {
        connection.send(event, { ...answer, conversations: request.peers.map(preview), remainingPeers: [] })
        return
      }

      // With 250 conversations, the first page holds 100, `older` has 150 and `nextCursor` is the
      // newest id of the 100th. The third page holds 50 and has no next cursor. A conversation
      // that gets a message in between moves above the cursor, so later pages leave it out.
      const behind = listed(userId, request.cursor)
      const page = behind.slice(0, windowSize)
      const peerIds = page.map(({ peerId }) => peerId)
      const older = behind.slice(windowSize)
      // Counted without the cursor, so it covers the whole list on later pages too. `scanComplete`
      // therefore holds only if a single page contains everything.
      const total = listed(userId, null).length
      // A window gives details for the first 30 of up to 100 heads and names the other 70 in
      // `remainingPeers`. The client can ask for those with `previews`, 30 at a time.
      connection.send(event, {
        ...answer,
        heads: peerIds.map((withId) => ({ withId })),
        hasMoreOlder: older.length > 0,
        hasMore: older.length > 0,
        nextCursor: older.length > 0 ? page.at(-1)?.newestId : null,
        scanComplete: page.length === total,
        totalConversationCount: total,
        continuationKind: 'activity',
        hasMorePendingDelivery: older.some(({ peerId }) => preview(peerId).hasPendingDelivery),
        ...(operation === 'window' && {
          conversations: peerIds.slice(0, previewsAtOnce).map(preview),
          remainingPeers: peerIds.slice(previewsAtOnce),
        }),
      })
    })

    // The same list in two steps: first the ids of the peers, then the details.
    socket.on('sync.conversations.metadata.request', ({ userId, connection, read, accept }) => {
      const { sessionId, cursor: requestCursor } = read(fields({ sessionId: text, cursor }))
      const behind = listed(userId, requestCursor)
      // A page is no longer than the list that the hydrate request accepts, so one such request
      // can cover it.
      const page = behind.slice(0, previewsAtOnce)
      const hasMore = behind.length > page.length
      accept()
      connection.send('sync.conversations.metadata.response', {
        sessionId,
        forUserId: userId,
        conversations: page.map(({ peerId, newestId }) => ({ withId: peerId, updatedAt: timeOf(newestId) })),
        requestCursor,
        nextCursor: hasMore ? page.at(-1)?.newestId : null,
        hasMore,
      })
    })

    socket.on('sync.conversations.hydrate.request', ({ userId, connection, read, accept }) => {
      const { sessionId, withIds } = read(fields({ sessionId: text, withIds: upTo30 }))
      const conversations = withIds.map(previewer(userId, deviceOf(state, connection, now())))
      accept()
      connection.send('sync.conversations.hydrate.response', { sessionId, forUserId: userId, conversations })
    })
  },
}

interface Viewer {
  userId: string
  peerId: string
  device: Device
  now: number
}

function describe(conversation: Conversation, { userId, peerId, device, now }: Viewer) {
  // A timed message runs out only after it was seen: with `seenAt` 5000 and `ttlSeconds` 60 it is
  // left out from 65000 on. An unseen one stays.
  const messages = messagesFor(conversation, userId).filter((message) => !isOver(message, now))
  const ordinary = messages.filter((message) => !isTimed(message))
  const last = messages.at(-1)
  // Timed messages don't count here, because `deliveredThrough` follows ordinary ones only. One of
  // them could otherwise make the device look behind.
  const lastIncomingMessageId = ordinary.findLast(({ senderId }) => senderId === peerId)?.id ?? null
  const deliveredThroughMessageId = device.deliveredThrough[peerId] ?? null
  // Still names the newest message after it was deleted, cleared or ran out. If no other message
  // is left, the row keeps that one's time instead of dropping to 0.
  const { newestId } = conversation
  return {
    withId: peerId,
    conversationType: 1,
    lastMessage: last && !isTimed(last) ? last.value : '',
    lastMessageDateTime: newestId === null ? 0 : timeOf(last?.id ?? newestId),
    lastMessageId: last?.id ?? null,
    lastMessageDeleted: last === undefined,
    storedHeadId: newestId,
    ordinaryHistoryHead: ordinary.at(-1)?.id ?? null,
    lastIncomingMessageId,
    deliveredThroughMessageId,
    hasPendingDelivery:
      lastIncomingMessageId !== null && isLater(lastIncomingMessageId, deliveredThroughMessageId),
    senderUserId: last?.senderId ?? null,
    type: last?.type ?? null,
    workspaceId: last?.workspaceId ?? null,
    revision: last?.revision ?? 0,
    hasTimed: last !== undefined && isTimed(last),
    previewIncomplete: false,
    previewCursor: null,
    previewSnapshot: null,
  }
}
