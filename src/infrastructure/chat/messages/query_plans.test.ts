import { expect, it } from 'vitest'
import { AppDatabase, appSchema } from '@/infrastructure/database/app_database'
import { PlanningConnection } from '@/infrastructure/database/test/planning_connection'
import {
  accountId,
  conversation,
  messageId,
  peerId,
  receivedMessage,
  sentAt,
  sentMessage,
  storeMessage,
} from '@/infrastructure/database/test/sample_messages'
import { Transactions } from '@/platform/database/transactions'
import { LocalUnreadProjection } from '../delivery/local_unread_projection'
import { UnacknowledgedMessageDao } from '../delivery/unacknowledged_message_dao'
import { IncomingMessageDao } from './incoming_message_dao'
import { MessagePageDao } from './message_page_dao'
import { OutboundMessageDao } from './outbound_message_dao'
import { SeenReceiptDao } from './seen_receipt_dao'
import { SendAckDao } from './send_ack_dao'

/** Whether a step of a query plan reads the whole table or all messages of an account, or sorts them. */
const isCostly = (step: string) =>
  /^SCAN private_messages|FOR ORDER BY|private_messages .* idx_pm_(user|server)\w+ \(user_account_id=\?( AND \w+[<>]\?)*\)/.test(
    step,
  )

it('sending, receiving and showing messages reads and sorts no more of them than needed', async () => {
  const connection = new PlanningConnection(appSchema)
  const database = new AppDatabase(new Transactions(connection))
  const now = sentAt(100)
  const incoming = new IncomingMessageDao(database)
  for (const fromHistory of [true, false]) {
    await incoming.persistIncoming(receivedMessage(1, { seen_at: fromHistory ? null : 5 }), {
      now,
      fromHistory,
    })
  }
  const draft = await storeMessage(database, sentMessage(2, { message_id: null, status: 0 }))
  const outbound = new OutboundMessageDao(database)
  await outbound.getSendingMessages(accountId)
  await outbound.claimOutboundSend({ ...conversation, localId: draft.id })
  await new UnacknowledgedMessageDao(database).getPendingMessageGaps(accountId)
  const ack = {
    accountId,
    localId: draft.id,
    messageId: messageId(2),
    sentAt: now,
    receiverId: null,
    clientKeyNamespace: null,
  }
  await new SendAckDao(database).confirmSendAck(ack, now)

  const pages = new MessagePageDao(database)
  await pages.getMessages(conversation, now, { beforeLocalId: draft.id })
  await pages.getLatestMessageForChat(conversation, now)
  const before = { id: 1, sentAt: 1 }
  for (const peer of [null, peerId]) {
    await pages.getMediaMessages({ accountId, peerId: peer, type: 'image', before }, now)
  }
  await pages.getReplyTargets(conversation, [messageId(1)], now)
  await pages.getVisible(conversation, [draft.id], now)

  const receipts = new SeenReceiptDao(database)
  const range = { forUserId: accountId, senderUserId: peerId, receiverUserId: accountId }
  await receipts.applyOrdinarySeenRange(
    { ...range, fromMessageId: messageId(1), toMessageId: messageId(2) },
    now,
  )
  await receipts.pendingTimedSeen(accountId)
  await receipts.markSeenSynced(accountId, [messageId(1)], now)
  await new LocalUnreadProjection(database).count(conversation, now)
  await new LocalUnreadProjection(database).first(conversation, now)

  const steps = [...connection.steps]
  expect(steps).toContainEqual(expect.stringContaining('USING INDEX idx_pm_server_order'))
  expect(steps.filter(isCostly)).toEqual([])
})
