/*
 * Takes reports that messages have arrived or were seen, notes this in the messages and tells the
 * people concerned. A `seen.range` push goes to `markRangeSeen`, which handles ordinary messages
 * between two ids and informs both people. The other pushes name single messages and go to
 * `confirmMessages`, which handles timed ones too and informs the sender alone. The handlers
 * accept a push only after the change, so a thrown refusal leaves it unaccepted.
 */
import { PushRefusal } from '../../frame/chat_socket.ts'
import { fields, list, text, truth } from '../../frame/fields.ts'
import type { Frame, Service } from '../../frame/service.ts'
import type { Listener } from '../../frame/socket_connection.ts'
import { conversationBetween, findMessage, ordinaryMessagesFor } from './conversations.ts'
import { isTimed } from './message.ts'
import { isLater, placeAfter, readTimeId } from './time_id.ts'

/** The user who confirms that messages have arrived or were seen. */
interface Reader {
  readonly userId: string
  /** Absent for simulated people, who have no device. */
  readonly deviceId?: string
}

/**
 * Both ends belong to the range, and neither message has to exist any more.
 */
interface SeenRange {
  fromMessageId: string
  toMessageId: string
}

const longestRange = 10_000

/** Marks all messages of the sender in this range as seen, except for timed ones. */
export function markRangeSeen(
  { state, socket, now }: Frame,
  readerId: string,
  senderId: string,
  { fromMessageId, toMessageId }: SeenRange,
  cause?: Listener,
) {
  const ordinary = ordinaryMessagesFor(conversationBetween(state, readerId, senderId), readerId)
  // With messages 1 to 5 and a range from 2 to 4, the slice keeps 1 to 4 and the filter drops 1,
  // along with the reader's own messages. If the ends are swapped, nothing is left.
  const range = ordinary
    .slice(0, placeAfter(ordinary, toMessageId))
    .filter((message) => message.senderId === senderId && !isLater(fromMessageId, message.id))
  // Messages that were seen before count too. The check comes before the first change, so a
  // refused range marks nothing.
  if (range.length > longestRange) throw new PushRefusal({ reason: 'seen_range_too_large' })
  const unseen = range.filter(({ seenAt }) => seenAt === null)
  // A repeated report changes nothing and sends no event.
  if (unseen.length === 0) return

  const seenDateTime = now()
  for (const message of unseen) message.seenAt = seenDateTime
  const people = { senderUserId: senderId, receiverUserId: readerId }
  for (const forUserId of [senderId, readerId]) {
    const event = { forUserId, ...people, fromMessageId, toMessageId, seenDateTime }
    socket.send(forUserId, 'seen.range', event, cause)
  }
}

/** Notes that timed messages have arrived and, with `isSeen`, that messages were seen. Tells the sender by `event`. */
export function confirmMessages(
  { state, socket, now }: Frame,
  reader: Reader,
  senderId: string,
  { event, messageIds, isSeen }: { event: string; messageIds: string[]; isSeen: boolean },
) {
  const conversation = conversationBetween(state, reader.userId, senderId)
  const seenDateTime = now()
  for (const id of messageIds) {
    const message = findMessage(conversation, id)
    // Skips ids that are not in the conversation, and messages that the reader wrote.
    if (message?.senderId !== senderId) continue
    if (isTimed(message) && reader.deviceId) message.deliveredTo.push(reader.deviceId)
    // The first time stays, since the countdown of a timed message runs from it. A later report
    // must not prolong it.
    if (isSeen) message.seenAt ??= seenDateTime
  }
  socket.send(senderId, event, {
    forUserId: senderId,
    receiverUserId: reader.userId,
    messageIds,
    ...(isSeen && { seenDateTime }),
  })
}

const upTo100 = <T>(reader: (value: unknown, name: string) => T) => list(reader, 100)

/** Receivers report here that messages have arrived, and that they were seen. */
export const receipts: Service = {
  path: '/chat/api',
  start(_http, frame) {
    const { socket } = frame

    socket.on('seen.range', ({ userId, connection, read, accept }) => {
      const { peerUserId, ...range } = read(
        fields({ peerUserId: text, fromMessageId: readTimeId, toMessageId: readTimeId }),
      )
      markRangeSeen(frame, userId, peerUserId, range, connection)
      accept()
    })

    socket.on('seen.message', ({ connection, read, accept }) => {
      const { messageIds, senderUserId } = read(
        fields({ messageIds: upTo100(readTimeId), senderUserId: text }),
      )
      // The connection itself serves as the reader, with its `userId` and `deviceId`.
      confirmMessages(frame, connection, senderUserId, { event: 'seen.message', messageIds, isSeen: true })
      accept()
    })

    socket.on('delivery.message', ({ connection, read, accept }) => {
      const { messageId, senderUserId, isRead } = read(
        fields({ messageId: readTimeId, senderUserId: text, isRead: truth }),
      )
      const confirmed = { event: 'delivery.message', messageIds: [messageId], isSeen: isRead }
      confirmMessages(frame, connection, senderUserId, confirmed)
      accept()
    })

    socket.on('sync.delivery.messages.update', ({ connection, read, accept }) => {
      const { deliveredMessages, isRead } = read(
        fields({
          deliveredMessages: upTo100(fields({ messageId: readTimeId, senderUserId: text })),
          isRead: truth,
        }),
      )
      const event = 'sync.delivery.messages'
      // `confirmMessages` takes one sender at a time. Reports of m1 from A, m2 from B and m3 from
      // A lead to two calls: A with m1 and m3, then B with m2.
      for (const senderUserId of new Set(deliveredMessages.map((one) => one.senderUserId))) {
        const messageIds = deliveredMessages
          .filter((one) => one.senderUserId === senderUserId)
          .map(({ messageId }) => messageId)
        confirmMessages(frame, connection, senderUserId, { event, messageIds, isSeen: isRead })
      }
      accept()
    })
  },
}
