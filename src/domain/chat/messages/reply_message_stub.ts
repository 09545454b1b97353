import {
  anyInteger,
  anyText,
  type JsonReader,
  type JsonRecord,
  object,
  orNull,
  parseJson,
} from '@/core/json/json_reader'
import { type MessageType, readMessageType } from './message_type'
import {
  type PayloadMessage,
  parseReceivedPayload,
  payloadToJson,
  plainPayload,
  readPayload,
} from './payload_message'

/** What a reply contains of the message that it quotes. */
export interface ReplyMessageStub {
  /** Unknown ids are empty, and an unknown time is 0. */
  readonly messageId: string
  readonly senderId: string
  readonly sendDateTime: number
  /**
   * The quoted content. Null for a timed message, because the quote would outlive it, and if the message was edited or
   * removed since.
   */
  readonly value: PayloadMessage | null
  readonly messageType: MessageType
}

export function createReplyStub(stub: ReplyMessageStub): ReplyMessageStub {
  return { ...stub, value: quotable(stub.value) }
}

export function replyStubToJson(stub: ReplyMessageStub): JsonRecord {
  const value = quotable(stub.value)
  return {
    messageId: stub.messageId,
    senderId: stub.senderId,
    sendDateTime: stub.sendDateTime,
    value: value ? payloadToJson(value) : undefined,
    messageType: stub.messageType,
  }
}

/**
 * Accepts damaged fields, because a damaged quote from a peer must not make the reply unreadable. Throws only for a
 * value that is no object.
 */
export const readReplyStub: JsonReader<ReplyMessageStub> = object((field) => ({
  messageId: field('messageId', anyText, ''),
  senderId: field('senderId', anyText, ''),
  sendDateTime: field('sendDateTime', orNull(anyInteger), 0) ?? 0,
  value: quotable(
    field(
      'value',
      (value) => (typeof value === 'string' ? parseReceivedPayload(value) : readPayload(value)),
      null,
    ),
  ),
  messageType: field('messageType', readMessageType, 'text'),
}))

/** Never throws: a damaged quote must not make the reply unreadable. */
export function parseReplyStub(json: string): ReplyMessageStub {
  if (json.trim() === '') return { ...unknown, value: plainPayload('') }
  return parseJson(json, orNull(readReplyStub)) ?? { ...unknown, value: plainPayload('Corrupted data') }
}

const unknown = { messageId: '', senderId: '', sendDateTime: 0, messageType: 'text' } as const

function quotable(payload: PayloadMessage | null): PayloadMessage | null {
  return (payload?.ttlSeconds ?? 0) > 0 ? null : payload
}
