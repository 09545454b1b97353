import { fields, text } from '../../frame/fields.ts'
import type { Service } from '../../frame/service.ts'
import { type Conversation, conversationsOf, messagesFor, peerIn } from './conversations.ts'
import { type Device, deviceOf } from './devices.ts'
import { describeMessage, isOver, isTimed, type Message, recallMessage } from './message.ts'
import { timeOf } from './time_id.ts'

const chunkSize = 100
/** In milliseconds. Events from the minute before `caughtUpAt` are sent again: the device may not have stored them. */
const overlap = 60_000

/**
 * Sends a returning device what it has missed, except for ordinary messages and changes, which it requests itself.
 * Timed messages are delivered here, because they are not part of the history. Events that only connected devices got
 * (receipts, and the user's timed messages from other devices) are repeated. Clients can take them twice without harm,
 * so they need no acknowledgement.
 */
export const catchingUp: Service = {
  path: '/chat/api',
  start(_http, { state, socket, now }) {
    socket.on('sync.offline.messages.request', ({ userId, connection, read, accept }) => {
      const { sessionId } = read(fields({ sessionId: text }))
      const device = deviceOf(state, connection, now())
      const since = Math.max(device.since, device.caughtUpAt - overlap)
      const conversations = conversationsOf(state, userId)
      const timed = conversations
        .flatMap((conversation) => messagesFor(conversation, userId).filter(isTimed))
        .filter((message) => !isOver(message, now()))
      accept()

      const waiting = timed.filter(
        (message) => message.receiverId === userId && isWaitingFor(message, device, connection.deviceId),
      )
      for (let start = 0; start < waiting.length; start += chunkSize) {
        const messages = waiting.slice(start, start + chunkSize).map((one) => recallMessage(one, userId))
        connection.send('sync.offline.messages.chunk', { sessionId, forUserId: userId, messages })
      }
      connection.send('sync.offline.messages.completed', { sessionId, forUserId: userId, success: true })

      for (const message of timed) {
        const isMissed = timeOf(message.id) >= since && message.sentFrom !== connection.deviceId
        if (message.senderId !== userId || !isMissed) continue
        connection.send('sync.own.message', { forUserId: userId, ...describeMessage(message) })
      }
      for (const conversation of conversations) {
        for (const [event, receipt] of receiptsSince(since, conversation, userId)) {
          connection.send(event, { forUserId: userId, ...receipt })
        }
      }
      device.caughtUpAt = now()
    })
  },
}

/** A device does not get messages from before its first connection if another device has them already. */
const isWaitingFor = ({ id, seenAt, deliveredTo }: Message, device: Device, deviceId: string) =>
  seenAt === null &&
  !deliveredTo.includes(deviceId) &&
  (deliveredTo.length === 0 || timeOf(id) >= device.since)

function* receiptsSince(since: number, conversation: Conversation, userId: string) {
  const peerUserId = peerIn(conversation, userId)
  const messages = messagesFor(conversation, userId)
  for (const { id, senderId, seenAt } of messages.filter(isTimed)) {
    if (senderId !== userId || seenAt === null || seenAt < since) continue
    const receipt = { receiverUserId: peerUserId, messageIds: [id], seenDateTime: seenAt }
    yield ['sync.delivery.messages', receipt] as const
  }
  const ordinary = messages.filter((message) => !isTimed(message))
  for (const [senderUserId, receiverUserId] of [
    [userId, peerUserId],
    [peerUserId, userId],
  ]) {
    const sent = ordinary.filter(({ senderId }) => senderId === senderUserId)
    for (const range of seenRanges(sent, since)) {
      yield ['seen.range', { senderUserId, receiverUserId, ...range }] as const
    }
  }
}

/** Joins neighbouring messages that were marked as seen at the same time into ranges. */
function seenRanges(messages: Message[], since: number) {
  const ranges = []
  let range: { fromMessageId: string; toMessageId: string; seenDateTime: number } | undefined
  for (const { id, seenAt } of messages) {
    if (seenAt === null || seenAt < since) {
      range = undefined
    } else if (range?.seenDateTime === seenAt) {
      range.toMessageId = id
    } else {
      range = { fromMessageId: id, toMessageId: id, seenDateTime: seenAt }
      ranges.push(range)
    }
  }
  return ranges
}
