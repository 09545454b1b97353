import { readAnyReplyStub } from '@/application/chat/catching_up/models/sync_private_messages'
import { readToldChanges } from '@/application/chat/catching_up/models/told_changes'
import { FormatException } from '@/core/exceptions/format_exception'
import {
  anyText,
  boolean,
  integer,
  isTrue,
  type JsonField,
  type JsonReader,
  type JsonRecord,
  list,
  object,
  orNull,
  text,
} from '@/core/json/json_reader'
import { readMessageType } from '@/domain/chat/messages/message_type'
import { parseReceivedPayload } from '@/domain/chat/messages/payload_message'
import { createPrivateMessage, type PrivateMessage } from '@/domain/chat/messages/private_message'
import type { IncomingEvent } from '../incoming_event'
import type { TypedIncomingEvent } from './typed_incoming_event'

export const IncomingEventMapper = {
  /**
   * Returns null for an event that needs no handler, because it changes nothing or another service reads it. Throws a
   * `FormatException` for invalid fields, unless the event's reader is `lenient`.
   */
  from(event: IncomingEvent): TypedIncomingEvent | null {
    return readers.get(event.event)?.(event) ?? null
  },
}

type Reader = (event: IncomingEvent) => TypedIncomingEvent | null

const reader =
  (build: (field: JsonField, payload: JsonRecord, event: IncomingEvent) => TypedIncomingEvent): Reader =>
  (event) =>
    object((field, payload) => build(field, payload, event))(event.payload)

/** For events that are better ignored than half understood: returns null for invalid fields instead of throwing. */
const lenient =
  (read: Reader): Reader =>
  (event) =>
    orNull(() => read(event))(event)

const seenMessages = reader((field, _, { event, liveReceiptArrivalMillis, monotonicReceivedMillis }) => ({
  kind: 'seenMessages',
  forUserId: field('forUserId', text),
  receiverUserId: field('receiverUserId', text),
  messageIds: field('messageIds', list(anyText), []),
  seenDateTime: field('seenDateTime', integer),
  liveReceiptArrivalMillis: event === 'seen.message' ? liveReceiptArrivalMillis : null,
  monotonicReceivedMillis,
}))

/** Ignores receipts without a `seenDateTime`: the message was delivered, but not seen, which changes nothing here. */
const receipt: Reader = (event) => (Number.isInteger(event.payload.seenDateTime) ? seenMessages(event) : null)

const toldChanges = reader((field, payload, { event }) => ({
  kind: 'chatChanges',
  forUserId: field('forUserId', text),
  told: readToldChanges(event)(payload),
}))

const readers: ReadonlyMap<string, Reader> = new Map([
  [
    'user.block.changed',
    lenient(
      reader((field, { hasBlocked, hasBlockedMe, blocked }) => ({
        kind: 'blockChanged',
        forUserId: field('forUserId', id),
        peerUserId: field('peerUserId', id),
        blocked: boolean(hasBlocked ?? hasBlockedMe ?? blocked),
        isOwnBlock: typeof hasBlocked === 'boolean',
      })),
    ),
  ],
  [
    'sync.own.message',
    reader((field) => ({
      kind: 'ownMessage',
      message: readMessage(field, field('forUserId', text), field('value', text)),
    })),
  ],
  [
    'receive.message',
    reader((field, payload) => ({
      kind: 'receivedMessages',
      messages: [readMessage(field, field('receiverUserId', text), payload.value ?? '{}')],
    })),
  ],
  [
    'send.success.message',
    reader((field) => ({
      kind: 'sendSuccess',
      key: field('key', integer),
      clientKeyNamespace: field('clientKeyNamespace', text, null),
      receiverUserId: field('receiverUserId', text, null),
      messageId: field('messageId', text),
      dateTime: field('dateTime', integer),
      conversationRequestSent: field('conversationRequestSent', isTrue),
    })),
  ],
  ['seen.message', receipt],
  ['delivery.message', receipt],
  ['sync.delivery.messages', receipt],
  [
    'seen.range',
    lenient(
      reader((field) => {
        const forUserId = field('forUserId', text)
        const senderUserId = field('senderUserId', text)
        const receiverUserId = field('receiverUserId', text)
        if (senderUserId === receiverUserId || ![senderUserId, receiverUserId].includes(forUserId)) {
          throw new FormatException('The seen range belongs to no conversation of the account')
        }
        return {
          kind: 'seenRange',
          forUserId,
          senderUserId,
          receiverUserId,
          fromMessageId: field('fromMessageId', text),
          toMessageId: field('toMessageId', text),
          seenDateTime: field('seenDateTime', integer),
        }
      }),
    ),
  ],
  [
    'receive.message.action',
    reader((field) => ({
      kind: 'messageAction',
      senderUserId: field('senderUserId', text),
      receiverUserId: field('receiverUserId', text),
      type: field('type', text),
    })),
  ],
  ['system.message.created', ({ payload: message }) => ({ kind: 'systemMessage', message })],
  [
    'system.message.read',
    reader((field) => ({ kind: 'systemMessageRead', messageId: field('messageId', id) })),
  ],
  ['chat.mutations', toldChanges],
  ['chat.mutation.timed', toldChanges],
  ['chat.conversation.changes', toldChanges],
])

const id: JsonReader<string> = (value, name) => {
  if (value === '') throw new FormatException(`${name} is empty`)
  return text(value, name)
}

function readMessage(field: JsonField, userAccountId: string, value: unknown): PrivateMessage {
  return createPrivateMessage({
    userAccountId,
    messageId: field('messageId', text),
    workspaceId: field('workspaceId', text, null),
    senderId: field('senderUserId', text),
    receiverId: field('receiverUserId', text),
    type: field('type', readMessageType, 'text'),
    payload: parseReceivedPayload(value),
    sentAt: field('dateTime', integer),
    status: 'sentSuccess',
    revision: field('revision', integer, 0),
    editedAt: field('editedAt', integer, null),
    replyStub: field('replyStub', readAnyReplyStub, null) ?? field('replyToMessage', readAnyReplyStub, null),
  })
}
