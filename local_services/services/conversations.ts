/*
 * Answers the requests with which a client catches up, each with an empty but complete result. The
 * handlers share no state: each reads its fields, accepts the request and replies to the asking
 * connection alone. A reply repeats the `sessionId` or `requestId` of its request, so that the
 * client can match the two, and names the user of the connection as `forUserId`.
 */
import { fields, list, nullable, oneOf, optional, text, truth, whole } from '../frame/fields.ts'
import type { Service } from '../frame/service.ts'

const position = nullable(fields({ messageId: text, sendDateTime: whole }))

/**
 * One shape serves all three operations, so what only some of them need is optional. `cursor` may
 * be absent or null.
 */
const inboxFields = fields({
  requestId: text,
  operation: oneOf('window', 'identity', 'previews'),
  cursor: optional(nullable(text)),
  includePreviews: optional(truth),
  peers: optional(list(text, 30)),
  previewContinuation: optional(fields({ cursor: text, snapshot: text })),
})

/**
 * Shared by `page` and `ack`. The fields that only one of them needs are optional, such as
 * `lastDeliveredMessageId`, which the answer to an `ack` returns.
 */
const deliveryFields = fields({
  requestId: text,
  peerUserId: text,
  operation: oneOf('page', 'ack'),
  continuation: optional(nullable(text)),
  limit: optional(whole),
  maxBytes: optional(whole),
  lastDeliveredMessageId: optional(text),
})

/** What a client catches up with after connecting. No conversation is kept here yet, so nothing was missed. */
export const conversations: Service = {
  path: '/chat/api',
  start(_http, { socket }) {
    socket.on('chat.conversation.changes.request', ({ userId, connection, read, accept }) => {
      const { sessionId } = read(
        fields({ sessionId: text, afterEventId: optional(text), continuation: optional(text) }),
      )
      // Comes after `read`, so a request is accepted only once its fields have been read.
      accept()
      const event = 'chat.conversation.changes.response'
      connection.send(event, { sessionId, forUserId: userId, events: [], hasMore: false })
    })

    socket.on('sync.offline.messages.request', ({ userId, connection, read, accept }) => {
      const { sessionId } = read(fields({ sessionId: text }))
      accept()
      connection.send('sync.offline.messages.completed', { sessionId, forUserId: userId, success: true })
    })

    socket.on('sync.pending.messages.request', ({ userId, connection, read, accept }) => {
      const { sessionId, receiverUserId, clientKeys, clientKeyNamespace } = read(
        fields({
          sessionId: text,
          receiverUserId: text,
          clientKeys: list(whole, 1000),
          messages: list(fields({ start: position, end: position }), 30),
          clientKeyNamespace: text,
        }),
      )
      accept()
      // Reports each requested key as missing: for the keys 4 and 7, both `clientKeys` and
      // `missingKeys` are [4, 7], and `messages` is empty. `complete` and the null `nextRequest`
      // say that no further round is needed.
      connection.send('sync.pending.messages.response', {
        recoveryVersion: 2,
        success: true,
        sessionId,
        forUserId: userId,
        receiverUserId,
        clientKeyNamespace,
        clientKeys,
        messages: [],
        complete: true,
        missingKeys: clientKeys,
        nextRequest: null,
      })
    })

    socket.on('inbox.reconcile.request', ({ userId, connection, read, accept }) => {
      const { requestId, operation } = read(inboxFields)
      accept()
      const answer = { requestId, forUserId: userId, operation, conversations: [], remainingPeers: [] }
      // Describes a scan that has reached its end: no heads, no cursor to go on from and a total
      // of zero.
      const scan = {
        heads: [],
        hasMoreOlder: false,
        hasMore: false,
        nextCursor: null,
        scanComplete: true,
        totalConversationCount: 0,
        continuationKind: null,
        hasMorePendingDelivery: false,
      }
      // `previews` asks about given conversations and scans nothing, so its answer goes without
      // the scan fields. `window` and `identity` get both parts.
      connection.send('inbox.reconcile.response', operation === 'previews' ? answer : { ...answer, ...scan })
    })

    socket.on('ordinary.delivery.request', ({ userId, connection, read, accept }) => {
      const { requestId, peerUserId, operation, lastDeliveredMessageId } = read(deliveryFields)
      accept()
      const answer = { requestId, forUserId: userId, peerUserId, operation }
      const page = {
        messages: [],
        pageThroughMessageId: null,
        continuation: null,
        hasMore: false,
        deliveredThroughMessageId: null,
        byteLimited: false,
      }
      // An `ack` gets back the id that the client named, without a lookup. A `page` gets an empty
      // last page, with null for each position.
      connection.send(
        'ordinary.delivery.response',
        operation === 'ack'
          ? { ...answer, deliveredThrough: lastDeliveredMessageId }
          : { ...answer, ...page },
      )
    })
  },
}
