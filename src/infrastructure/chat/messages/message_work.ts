import type { Conversation } from '@/domain/chat/chats/conversation'
import type { DeliveryPage } from '@/domain/chat/messages/delivery_page'
import type { SendAck } from '@/domain/chat/messages/outbound_message_repository'
import type { OrdinarySeenRange, OutgoingTimedSeen } from '@/domain/chat/messages/seen_receipt_repository'
import { takenBackKeyPrefix, unfinishedUploadKeyPrefix } from '@/domain/settings/user_setting_keys'
import { AccountRecords } from '@/infrastructure/account/account_records'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import type { NewPrivateMessage, PrivateMessageRow } from '@/infrastructure/database/tables/private_messages'
import { defineDatabaseWork } from '@/platform/database/database_work'
import { MessageRemovalDao } from '../changes/message_removal_dao'
import { ChatPreviewDao } from '../chats/chat_preview_dao'
import { ChatControlDao } from '../controls/chat_control_dao'
import { OrdinaryDeliveryDao } from '../delivery/ordinary_delivery_dao'
import { HistoryRecoveryDao } from '../history/history_recovery_dao'
import { IncomingMessageDao, type StoredMessage } from './incoming_message_dao'
import { SeenReceiptDao } from './seen_receipt_dao'
import { SendAckDao } from './send_ack_dao'
import { UnsentWordsDao } from './unsent_words_dao'

// Changes to messages. Each function is one transaction, together with the resulting changes to the chats. So the chat
// list always matches the conversations, even if the application is stopped in between.

const open = (database: AppDatabase, now: number) => ({
  database,
  incoming: new IncomingMessageDao(database),
  acks: new SendAckDao(database),
  receipts: new SeenReceiptDao(database),
  controls: new ChatControlDao(database),
  removals: new MessageRemovalDao(database),
  deliveries: new OrdinaryDeliveryDao(database),
  recovery: new HistoryRecoveryDao(database),
  records: new AccountRecords(database),
  words: new UnsentWordsDao(database),
  now,
  refreshChat: ({ accountId, peerId }: Conversation) =>
    new ChatPreviewDao(database, now).refresh({ accountId, peerId }),
})

/** `now` is the time of the application's clock, which the database's worker cannot read. */
function define<Input, Output>(
  name: string,
  run: (stores: ReturnType<typeof open>, input: Input) => Promise<Output>,
) {
  return defineDatabaseWork(name, (database: AppDatabase, { input, now }: { input: Input; now: number }) =>
    run(open(database, now), input),
  )
}

/** Stores a message that the user has written. If it has a file, also notes that the file has to be uploaded first. */
export const addDraft = define(
  'addDraft',
  async (
    { database, records, words, refreshChat },
    { draft, wordsIds = [] }: { draft: NewPrivateMessage; wordsIds?: readonly string[] },
  ) => {
    const message = await database.insert('private_messages', draft)
    const { accountId, peerId } = conversationOf(message)
    await words.noteGone({ accountId, peerId }, wordsIds)
    if (message.type !== 0) await records.putText(accountId, unfinishedUploadKeyPrefix + message.id, '0')
    await refreshChat({ accountId, peerId })
    return message
  },
)

/** Leaves out messages that were deleted or cleared, or have expired: they must not come back. */
export const storeReceived = define('storeReceived', storeAll)

interface Delivery {
  readonly page: DeliveryPage
  readonly received: readonly NewPrivateMessage[]
}

/** Returns null, and stores nothing, while the server does not know that the conversation was cleared. */
export const storeDelivery = define('storeDelivery', async (stores, { page, received }: Delivery) => {
  if (await stores.controls.hasUnresolvedControl(page)) return null
  const all = await storeAll(stores, received)
  await stores.deliveries.notePage(page)
  return all
})

/** Confirms a draft. Deletes the message if it was deleted or cleared before this device knew that it had been sent. */
export const confirmSend = define('confirmSend', async (stores, ack: SendAck) => {
  const { acks, controls, removals, refreshChat, now } = stores
  const result = await acks.confirmSendAck(ack, now)
  if (result.outcome === 'missing') await removeTakenBack(stores, ack)
  if (!('message' in result)) return result
  const conversation = conversationOf(result.message)
  // A message that was confirmed before (`matching`) stays hidden and is not deleted, because the server may still
  // refuse the deletion.
  if (result.outcome === 'confirmed' && (await controls.hidden(conversation, ack.messageId)))
    await removals.deleteMessage(conversation, ack.messageId)
  await refreshChat(conversation)
  return result
})

/** Marks a timed message of the user as seen by the peer. */
export const applyTimedSeen = define(
  'applyTimedSeen',
  async ({ receipts, refreshChat, now }, receipt: OutgoingTimedSeen) => {
    const result = await receipts.applyOutgoingTimedSeen(receipt, now)
    if (result.outcome === 'applied') await refreshChat(receipt)
    return result
  },
)

interface SeenRange {
  readonly range: OrdinarySeenRange
  readonly seenAt: number
  readonly options?: { readonly queue?: boolean; readonly offlineJump?: boolean }
}

/** Marks messages, except timed ones, as seen by the user or by the peer. */
export const applySeenRange = define(
  'applySeenRange',
  async ({ receipts, refreshChat }, { range, seenAt, options }: SeenRange) => {
    const changes = await receipts.applyOrdinarySeenRange(range, seenAt, options)
    const { forUserId: accountId, senderUserId, receiverUserId } = range
    const peerId = senderUserId === accountId ? receiverUserId : senderUserId
    if (changes > 0) await refreshChat({ accountId, peerId })
    return changes
  },
)

/** Marks a message as seen by the user. Returns null if there is no such unseen message from the peer. */
export const markSeen = define(
  'markSeen',
  async (
    { receipts, refreshChat },
    { messageId, seenAt, ...conversation }: Conversation & { messageId: string; seenAt: number },
  ) => {
    const message = await receipts.markSingleMessageSeen(conversation, messageId, seenAt)
    if (message) await refreshChat(conversation)
    return message
  },
)

export const messageWork = [
  addDraft,
  storeReceived,
  storeDelivery,
  confirmSend,
  applyTimedSeen,
  applySeenRange,
  markSeen,
]

/** Deletes copies of a message whose draft the user deleted before the server confirmed it. */
async function removeTakenBack(
  { records, removals, refreshChat }: ReturnType<typeof open>,
  { accountId, localId, messageId }: SendAck,
): Promise<void> {
  const key = takenBackKeyPrefix + localId
  const peerId = await records.getText(accountId, key)
  if (peerId === null) return
  await records.delete(accountId, key)
  await removals.deleteMessage({ accountId, peerId }, messageId)
  await refreshChat({ accountId, peerId })
}

async function storeAll(
  { incoming, recovery, refreshChat, now }: ReturnType<typeof open>,
  received: readonly NewPrivateMessage[],
) {
  const stored: StoredMessage[] = []
  for (const message of received) {
    const one = await incoming.persistIncoming(message, { now, fromHistory: false })
    if (one) stored.push(one)
  }
  const conversations = new Map(
    stored.map(({ message }) => [conversationOf(message).peerId, conversationOf(message)]),
  )
  for (const conversation of conversations.values()) {
    await recovery.dropSettledEvidence(conversation)
    await refreshChat(conversation)
  }
  return { stored, collisions: incoming.collisions }
}

function conversationOf(message: PrivateMessageRow): Conversation {
  const { user_account_id: accountId, sender_id, receiver_id } = message
  return { accountId, peerId: sender_id === accountId ? receiver_id : sender_id }
}
