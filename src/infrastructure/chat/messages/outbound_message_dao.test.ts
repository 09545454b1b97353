import { describe, expect, it } from 'vitest'
import { databaseNamespaceSettingKey } from '@/domain/settings/user_setting_keys'
import { AccountRecords } from '@/infrastructure/account/account_records'
import { openMemoryAppDatabase } from '@/infrastructure/database/memory_app_database'
import type { NewPrivateMessage } from '@/infrastructure/database/tables/private_messages'
import {
  accountId,
  clearThrough,
  conversation,
  messageId,
  receivedMessage,
  sentAt,
  sentMessage,
  storeChat,
  storeMessage,
} from '@/infrastructure/database/test/sample_messages'
import { OutboundMessageDao, rejectDraft } from './outbound_message_dao'
import { SendAckDao } from './send_ack_dao'

const now = sentAt(100)
const draft = { ...conversation, localId: 1 }
const ack = {
  accountId,
  localId: 1,
  messageId: messageId(5),
  sentAt: sentAt(5),
  receiverId: null,
  clientKeyNamespace: null,
}

async function open(columns: Partial<NewPrivateMessage> = {}) {
  const database = openMemoryAppDatabase()
  await storeMessage(database, sentMessage(1, { message_id: null, status: 0, ...columns }))
  const all = () => database.all('SELECT id,message_id,status FROM private_messages')
  const acks = new SendAckDao(database)
  return { database, all, acks, outbound: new OutboundMessageDao(database) }
}

describe('a draft', () => {
  it('is sent by one caller only, fails, and is tried again', async () => {
    const { outbound } = await open()
    expect(await outbound.getSendingMessages(accountId)).toMatchObject([{ id: 1 }])
    const claims = await Promise.all([outbound.claimOutboundSend(draft), outbound.claimOutboundSend(draft)])
    expect(claims).toEqual(['claimed', 'inFlight'])
    expect(await outbound.getSendingMessages(accountId)).toEqual([])
    expect(await outbound.claimFailedForRetry(accountId, 1)).toBeNull()
    expect(await outbound.transitionOutboundDraft(draft, 'sending', 'failed')).toBe(false)
    expect(await outbound.transitionOutboundDraft(draft, 'sentToServer', 'failed')).toBe(true)
    expect(await outbound.claimOutboundSend(draft)).toBe('rejected')
    expect(await outbound.claimFailedForRetry(accountId, 1)).toMatchObject({ id: 1, status: 0 })
    expect(await outbound.deleteDraft(draft, 'sentToServer')).toBe(false)
  })

  it('that the server refuses is removed, and its chat, too, if that is empty then', async () => {
    const { database, outbound } = await open()
    await storeChat(database, { type_local_id: 1, last_message: '{}' })
    const reject = () =>
      database.perform(rejectDraft, { draft, messageKey: 'chat.error.subscription_required', now })
    expect(await reject()).toBe(false)
    await outbound.claimOutboundSend(draft)
    expect(await reject()).toBe(true)
    expect(await database.all('SELECT * FROM chats')).toEqual([])
  })
})

describe('the acknowledgement of the server', () => {
  it.each([0, 1, 5])('confirms a draft in state %i, and only once', async (status) => {
    const { acks, outbound } = await open({ status })
    const confirmed = { id: 1, message_id: messageId(5), sent_at: sentAt(5), status: 2 }
    const expected = { message: confirmed, presentationEligible: true }
    expect(await acks.confirmSendAck(ack, now)).toMatchObject({ outcome: 'confirmed', ...expected })
    expect(await acks.confirmSendAck(ack, now)).toMatchObject({ outcome: 'matching', ...expected })
    const other = { ...ack, messageId: messageId(6) }
    expect(await acks.confirmSendAck(other, now)).toEqual({ outcome: 'conflictingIdentity' })
    expect(await outbound.claimOutboundSend(draft)).toBe('rejected')
  })

  it.each([
    ['missing', { localId: 2 }],
    ['invalidScope', { accountId: 'c'.repeat(36) }],
    ['invalidScope', { receiverId: 'c'.repeat(36) }],
    ['invalidNamespace', { clientKeyNamespace: 'earlier', localId: 2 }],
  ])('is refused as %s for %j', async (outcome, wrong) => {
    const { database, acks, all } = await open()
    await new AccountRecords(database).putText(accountId, databaseNamespaceSettingKey, 'present')
    expect(await acks.confirmSendAck({ ...ack, ...wrong }, now)).toEqual({ outcome })
    expect(await all()).toEqual([{ id: 1, message_id: null, status: 0 }])
  })

  it('does not bring back a message that was cleared or has expired meanwhile', async () => {
    const cleared = await open()
    await clearThrough(cleared.database, 5)
    expect(await cleared.acks.confirmSendAck(ack, now)).toMatchObject({ presentationEligible: false })
    const expired = await open({ expires_at: now })
    expect(await expired.acks.confirmSendAck(ack, now)).toMatchObject({ presentationEligible: false })
  })

  it('merges the draft with a copy that arrived before', async () => {
    const { database, acks, all } = await open({ status: 1 })
    const copy = sentMessage(5, { seen_at: sentAt(6), status: 4, revision: 1, value: '{"content":"edited"}' })
    await storeMessage(database, copy)
    await storeChat(database, { type_local_id: 2 })
    const { seen_at, status, revision, value } = copy
    const message = { id: 1, message_id: messageId(5), seen_at, status, revision, value }
    expect(await acks.confirmSendAck(ack, now)).toMatchObject({ outcome: 'confirmed', message })
    expect(await all()).toHaveLength(1)
    expect(await database.first('SELECT type_local_id FROM chats')).toEqual({ type_local_id: 1 })
  })

  it('changes nothing if the id belongs to another message', async () => {
    const { database, acks, all } = await open({ status: 1 })
    await storeMessage(database, receivedMessage(5))
    expect(await acks.confirmSendAck(ack, now)).toEqual({ outcome: 'serverIdCollision' })
    expect(await all()).toHaveLength(2)
  })
})
