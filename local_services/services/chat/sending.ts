/*
 * Takes the messages that clients send over the socket, stores each in its conversation and
 * announces it to both people. The handler reads a request with `sendFields`, looks its client key
 * up among the sent messages and calls `sendMessage` only if nothing is found. It then records the
 * message id under that key and answers the sending connection. `sendMessage` needs no connection,
 * so other services can call it with a draft of their own.
 */
import { PushRefusal } from '../../frame/chat_socket.ts'
import { fields, nullable, oneOf, text, truth, uuid, whole } from '../../frame/fields.ts'
import type { Frame, Service } from '../../frame/service.ts'
import type { Listener } from '../../frame/socket_connection.ts'
import { push } from '../push.ts'
import { hasBlocked } from './blocks.ts'
import { conversationBetween } from './conversations.ts'
import { body, describeMessage, type Message, messageType, quote } from './message.ts'
import { timeId, timeOf } from './time_id.ts'

const messageFields = fields({
  key: whole,
  clientKeyNamespace: uuid,
  receiverUserId: text,
  type: messageType,
  // Keeps the string itself as `text`, which is what gets stored, next to the fields that `body`
  // reads from it for the checks in `sendFields`.
  value: (value, name) => ({ text: text(value, name), ...body(value, name) }),
  workspaceId: nullable(text),
  isSecret: truth,
  hasTimed: truth,
  replyToMessage: nullable(quote),
})

/** `isSecret` and `hasTimed` have to match the body. */
const sendFields: typeof messageFields = (given, name) => {
  // `oneOf` is given the single value that the body implies, so the flag must equal it: with an
  // `e2ee` body, `isSecret: false` is refused.
  const read = messageFields(given, name)
  oneOf(read.value.encryptionType === 'e2ee')(read.isSecret, `${name}.isSecret`)
  oneOf(read.value.ttlSeconds !== undefined)(read.hasTimed, `${name}.hasTimed`)
  return read
}

/**
 * Leave an optional field out rather than setting it to undefined: `sendMessage` spreads the draft
 * over its null defaults, and undefined would replace them.
 */
type Draft = Pick<Message, 'senderId' | 'receiverId' | 'type' | 'value' | 'ttlSeconds'> &
  Partial<Pick<Message, 'workspaceId' | 'reply' | 'clientKey' | 'sentFrom'>> & { sentAt?: number }

interface SentMessage {
  messageId: string
  receiverId: string
}

/** The sent messages by the ids that clients gave them. A message that is found here is not sent again. */
export const sentMessagesIn = (state: Frame['state']) => state.table<SentMessage>('sent_messages')

/** Stores a new message and sends it to all connected devices of both people, except for the one that it comes from. */
export function sendMessage(frame: Frame, draft: Draft, cause?: Listener): Message {
  const { state, accounts, socket, now } = frame
  const { senderId, receiverId, sentAt = now(), ...content } = draft
  const receiver = accounts.find(receiverId)
  // Writing to oneself, to an unknown user and to a deleted one give the same reason. Both
  // refusals come before this function stores or sends anything.
  if (senderId === receiverId || !receiver || receiver.deletedAt !== null) {
    throw new PushRefusal({ reason: 'conversation_permission_denied' })
  }
  if (hasBlocked(state, receiverId, senderId)) throw new PushRefusal({ reason: 'blocked' })

  // The new id has to be later than `newestId`, so a `sentAt` before the newest message does not
  // sort the new one earlier. If the newest is from 5000 ms and `sentAt` is 4000, the id is one
  // tick after the newest, and `timeOf` gives 5000.
  const conversation = conversationBetween(state, senderId, receiverId)
  const message: Message = {
    id: timeId(sentAt, conversation.newestId),
    senderId,
    receiverId,
    workspaceId: null,
    reply: null,
    clientKey: null,
    sentFrom: null,
    ...content,
    revision: 0,
    editedAt: null,
    seenAt: null,
    deliveredTo: [],
  }
  conversation.messages.push(message)
  // The next id builds on this one. Without it, two messages in the same millisecond would get the
  // same time.
  conversation.newestId = message.id

  const event = describeMessage(message)
  socket.send(receiverId, 'receive.message', event)
  socket.send(senderId, 'sync.own.message', { forUserId: senderId, ...event }, cause)
  push(frame, receiverId, {
    category: 'Chat',
    eventType: 'ChatMessageReceived',
    eventId: message.id,
    navigationType: 'ChatConversation',
    targetId: conversation.users.join('_'),
    senderId,
  })
  return message
}

export const sending: Service = {
  path: '/chat/api',
  start(_http, frame) {
    const { state, socket } = frame
    const sent = sentMessagesIn(state)

    socket.on('send.message', ({ userId, connection, read, accept }) => {
      const { key, clientKeyNamespace, receiverUserId, type, value, ...given } = read(sendFields)
      // The client key is only looked up together with the user id, so equal keys of two users
      // don't collide.
      const clientKey = `${clientKeyNamespace}:${key}`
      const known = sent.get(`${userId}/${clientKey}`)
      // Has to be read before `sendMessage`, which sets `newestId`; afterwards this would be false
      // even for a first message.
      const opensConversation = conversationBetween(state, userId, receiverUserId).newestId === null
      const draft = {
        senderId: userId,
        receiverId: receiverUserId,
        type,
        value: value.text,
        ttlSeconds: value.ttlSeconds ?? null,
        workspaceId: given.workspaceId,
        reply: given.replyToMessage,
        clientKey,
        sentFrom: connection.deviceId,
      }
      // A refusal throws here, before the key is recorded, so the client can try again with the
      // same key. A repeated request gets the first id, and with it the first `dateTime`.
      const messageId = known?.messageId ?? sendMessage(frame, draft, connection).id
      sent.set(`${userId}/${clientKey}`, { messageId, receiverId: receiverUserId })
      accept()
      connection.send('send.success.message', {
        key,
        clientKeyNamespace,
        receiverUserId,
        messageId,
        dateTime: timeOf(messageId),
        conversationRequestSent: opensConversation,
      })
    })
  },
}
