import { describe, expect, it } from 'vitest'
import type { JsonRecord } from '@/core/json/json_reader'
import { plainPayload, unreadablePayload } from '@/domain/chat/messages/payload_message'
import { PendingSeenSession } from '../pending_seen_session'
import { IncomingEventMapper } from './incoming_event_mapper'

const map = (event: string, payload: JsonRecord) =>
  IncomingEventMapper.from({
    event,
    payload,
    liveReceiptArrivalMillis: 5,
    monotonicReceivedMillis: 6,
    pendingSeenSession: new PendingSeenSession('me', () => true),
  })

const receipt = { forUserId: 'me', receiverUserId: 'peer', messageIds: [7, 'm'], seenDateTime: 9 }
const block = { forUserId: 'me', peerUserId: 'peer' }
const range = {
  forUserId: 'me',
  senderUserId: 'me',
  receiverUserId: 'peer',
  fromMessageId: 'a',
  toMessageId: 'b',
  seenDateTime: 9,
}
const message = {
  messageId: 'm',
  senderUserId: 'peer',
  receiverUserId: 'me',
  type: 'image',
  value: '{"content":"words"}',
  dateTime: 3,
}
const quote = '{"messageId":"q"}'
const deletionBy = (actorUserId: string) => ({ action: 'delete', messageId: 'm', actorUserId })

describe('an event of the chat service', () => {
  it.each<[string, JsonRecord, object]>([
    [
      'seen.message',
      receipt,
      { messageIds: ['7', 'm'], liveReceiptArrivalMillis: 5, monotonicReceivedMillis: 6 },
    ],
    ['delivery.message', receipt, { liveReceiptArrivalMillis: null, monotonicReceivedMillis: 6 }],
    [
      'user.block.changed',
      { ...block, hasBlocked: false, hasBlockedMe: true },
      { blocked: false, isOwnBlock: true },
    ],
    ['user.block.changed', { ...block, blocked: true }, { blocked: true, isOwnBlock: false }],
    ['seen.range', range, range],
    [
      'receive.message',
      { ...message, value: null, replyStub: null, replyToMessage: quote },
      {
        messages: [
          {
            userAccountId: 'me',
            type: 'image',
            payload: plainPayload(''),
            replyStub: { messageId: 'q' },
          },
        ],
      },
    ],
    ['receive.message', { ...message, value: '{"content' }, { messages: [{ payload: unreadablePayload }] }],
    [
      'sync.own.message',
      { ...message, forUserId: 'peer', revision: 3.9, replyStub: '  ' },
      { message: { userAccountId: 'peer', payload: plainPayload('words'), revision: 3, replyStub: null } },
    ],
    [
      'send.success.message',
      { key: 4, messageId: 'm', dateTime: 3, conversationRequestSent: 1 },
      { key: 4, clientKeyNamespace: null, conversationRequestSent: false },
    ],
    [
      'chat.mutations',
      { ...block, events: [{ action: 'delete', messageId: 'm' }, { action: 'sing' }] },
      { told: { about: 'messages', peerId: 'peer', changes: [{ action: 'delete', messageId: 'm' }] } },
    ],
    [
      'chat.mutations',
      { ...block, events: [{ action: 'clear', eventId: 'e', peerUserId: 'peer', boundary: 'm' }] },
      { told: { about: 'conversations', changes: [{ peerUserId: 'peer', boundary: 'm' }] } },
    ],
    [
      'chat.mutation.timed',
      { ...block, timedDeliveryVerified: true, events: [deletionBy('peer'), deletionBy('me')] },
      { told: { about: 'timedMessages', changes: [{ isVerified: true }, { isVerified: false }] } },
    ],
    [
      'chat.mutations',
      { ...block, timedStored: true, events: [deletionBy('me')] },
      { told: { about: 'timedMessages', changes: [{ isVerified: true }] } },
    ],
  ])('%s %j is understood', (event, payload, expected) => {
    expect(map(event, payload)).toMatchObject(expected)
  })

  it.each<[string, JsonRecord]>([
    ['delivery.message', { ...receipt, seenDateTime: '9' }],
    ['user.block.changed', { ...block, hasBlocked: 'yes' }],
    ['user.block.changed', { ...block, peerUserId: '', blocked: true }],
    ['seen.range', { ...range, forUserId: 'other' }],
    ['seen.range', { ...range, receiverUserId: 'me' }],
    ['presence.changed', { forUserId: 'me' }],
    ['constructor', {}],
  ])('%s %j is ignored', (event, payload) => {
    expect(map(event, payload)).toBeNull()
  })

  it.each<[string, JsonRecord]>([
    ['seen.message', { ...receipt, forUserId: 1 }],
    ['sync.own.message', { ...message, forUserId: 'me', value: null }],
  ])('%s %j is refused', (event, payload) => {
    expect(() => map(event, payload)).toThrow()
  })
})
