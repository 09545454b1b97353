import { PushRefusal } from '../../frame/chat_socket.ts'
import { fields, nullable, oneOf, text, uuid, variants, whole } from '../../frame/fields.ts'
import type { Service } from '../../frame/service.ts'
import { conversationBetween, ordinaryMessagesFor } from './conversations.ts'
import { confirmDelivery, deviceOf } from './devices.ts'
import { recallMessage } from './message.ts'
import { isLater, placeAfter, readTimeId } from './time_id.ts'

const common = { requestId: uuid, peerUserId: text }

const requestFields = variants('operation', {
  page: fields({
    ...common,
    operation: oneOf('page'),
    continuation: nullable(text),
    limit: whole,
    maxBytes: whole,
  }),
  ack: fields({ ...common, operation: oneOf('ack'), lastDeliveredMessageId: readTimeId }),
})

/** The estimated size of a page without its messages. */
const envelopeBytes = 2048
/**
 * The continuation, with which the client asks for the next page, if not even one message fitted into the first page.
 */
const fromBeginning = 'beginning'

/** Ordinary (not timed) messages that a device has missed. It asks for them by peer and page, and acknowledges them. */
export const ordinaryDelivery: Service = {
  path: '/chat/api',
  start(_http, { state, socket, now }) {
    socket.on('ordinary.delivery.request', ({ userId, connection, read, accept }) => {
      const request = read(requestFields)
      const { requestId, peerUserId, operation } = request
      const answer = { requestId, forUserId: userId, peerUserId, operation }
      const event = 'ordinary.delivery.response'
      const device = deviceOf(state, connection, now())

      if (request.operation === 'ack') {
        confirmDelivery(device, peerUserId, request.lastDeliveredMessageId)
        accept()
        connection.send(event, { ...answer, deliveredThrough: device.deliveredThrough[peerUserId] })
        return
      }

      const { continuation, limit, maxBytes } = request
      const conversation = conversationBetween(state, userId, peerUserId)
      const all = ordinaryMessagesFor(conversation, userId).filter(({ senderId }) => senderId === peerUserId)
      // The continuation is the id of the previous page's last message. It is invalid once that message is deleted.
      const continued = continuation === fromBeginning ? null : continuation
      if (continued !== null && !all.some(({ id }) => id === continued)) {
        throw new PushRefusal({ reason: 'invalid_delivery_continuation' })
      }
      const delivered = device.deliveredThrough[peerUserId] ?? null
      const start = continued !== null && isLater(continued, delivered) ? continued : delivered
      const waiting = all.slice(placeAfter(all, start))

      const fitting = []
      let bytes = envelopeBytes
      for (const message of waiting.slice(0, limit)) {
        const described = recallMessage(message, userId)
        bytes += Buffer.byteLength(JSON.stringify(described)) + 1
        if (bytes > maxBytes) break
        fitting.push(described)
      }
      const last = waiting[fitting.length - 1]?.id ?? null
      const hasMore = fitting.length < waiting.length
      accept()
      connection.send(event, {
        ...answer,
        messages: fitting,
        pageThroughMessageId: last,
        continuation: hasMore ? (last ?? continuation ?? fromBeginning) : null,
        hasMore,
        deliveredThroughMessageId: delivered,
        byteLimited: bytes > maxBytes,
      })
    })
  },
}
