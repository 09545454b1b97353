/*
 * Tracks for each conversation how far received messages have been acknowledged to the server.
 * Three stores work together: the table `ordinary_delivery_ack` queues at most one acknowledgement
 * per peer, the account records hold the confirmed frontier and the state of a running scan, and
 * the `chats` row carries a projection of the frontier. New messages and scan pages feed the
 * queue, `pending` reads it, and `moveFrontier` empties it again and updates the chat. An
 * acknowledgement covers everything before its message, so a saved continuation keeps
 * `noteReceived` from queueing anything.
 */
import { OrdinaryDeliveryStore } from '@/application/chat/catching_up/ordinary_delivery_store'
import { object, text } from '@/core/json/json_reader'
import type { Conversation } from '@/domain/chat/chats/conversation'
import type { DeliveryPage } from '@/domain/chat/messages/delivery_page'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import { AccountRecords } from '@/infrastructure/account/account_records'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import type { ChatRow } from '@/infrastructure/database/tables/chats'
import type { PrivateMessageRow } from '@/infrastructure/database/tables/private_messages'
import { defineDatabaseWork } from '@/platform/database/database_work'
import { ChatControlDao } from '../controls/chat_control_dao'
import { HistoryRecoveryDao } from '../history/history_recovery_dao'

const frontierKey = (peerId: string) => `ordinary.delivery.checkpoint.${peerId}`
export const deliveryScanKey = (peerId: string) => `ordinary.delivery.continuation.${peerId}`

const readFrontier = object((field) => field('through', text))
/**
 * Both fields may be absent: after `discardContinuation` the record holds only `firstIncoming`,
 * and a missing continuation must read as null so that `noteReceived` queues again.
 */
const readScan = object((field) => ({
  continuation: field('continuation', text, null),
  firstIncoming: field('firstIncoming', text, null),
}))

export class OrdinaryDeliveryDao extends OrdinaryDeliveryStore {
  private readonly records: AccountRecords
  private readonly controls: ChatControlDao

  constructor(private readonly database: AppDatabase) {
    super()
    this.records = new AccountRecords(database)
    this.controls = new ChatControlDao(database)
  }

  /**
   * Queues the acknowledgement of all messages up to this one, in the transaction that stores it. Returns false, and
   * queues nothing, if there is nothing to acknowledge, for example for own and timed messages. Also returns false
   * while a scan still fetches earlier messages: these would be acknowledged, too. The scan brings this message again.
   */
  async noteReceived(message: PrivateMessageRow): Promise<boolean> {
    const { user_account_id: accountId, sender_id: peerId, receiver_id, message_id } = message
    const isOrdinary = message.ttl_seconds === null && message.server_order_key !== null
    if (receiver_id !== accountId || peerId === accountId || message_id === null || !isOrdinary) return false
    if ((await this.continuation({ accountId, peerId })) !== null) return false
    return this.notePosition({ accountId, peerId }, message_id)
  }

  /**
   * Does not look at the scan, so callers must know that nothing earlier is still to be fetched.
   * True means that the message lies past the frontier, even if the queue already held a later
   * one: with frontier 5 and 9 queued, noting 7 returns true and leaves 9.
   */
  async notePosition(conversation: Conversation, messageId: string): Promise<boolean> {
    const { accountId, peerId } = conversation
    const orderKey = MessagePosition.key(messageId)
    const frontier = await this.knownFrontier(conversation)
    if (frontier !== null && MessagePosition.compare(messageId, frontier) <= 0) return false
    // The table has one row per account and peer. The condition on the update lets it move only
    // forward, so messages noted out of order cannot pull a queued acknowledgement back.
    await this.database.run(
      `INSERT INTO ordinary_delivery_ack(account_id,peer_id,message_id,order_key) VALUES(?,?,?,?)
       ON CONFLICT(account_id,peer_id) DO UPDATE SET message_id=excluded.message_id,order_key=excluded.order_key
       WHERE excluded.order_key>ordinary_delivery_ack.order_key`,
      [accountId, peerId, messageId, orderKey],
    )
    return true
  }

  knownFrontier({ accountId, peerId }: Conversation): Promise<string | null> {
    return this.records.get(accountId, frontierKey(peerId), readFrontier)
  }

  applyFrontier(conversation: Conversation, messageId: string): Promise<void> {
    return this.database.perform(applyDeliveryFrontier, { conversation, messageId })
  }

  /**
   * Records that everything up to the message is acknowledged. The saved frontier never goes back:
   * with 9 saved, a late call for 7 keeps 9.
   */
  async moveFrontier(conversation: Conversation, messageId: string): Promise<void> {
    const { accountId, peerId } = conversation
    const saved = await this.knownFrontier(conversation)
    const newest = MessagePosition.later(saved, messageId) ?? messageId
    if (newest !== saved) await this.records.put(accountId, frontierKey(peerId), { through: newest })
    // Deletes only what this message covers. If 9 was queued while 7 was being confirmed, the row
    // for 9 stays pending.
    await this.database.run(
      'DELETE FROM ordinary_delivery_ack WHERE account_id=? AND peer_id=? AND order_key<=?',
      [accountId, peerId, MessagePosition.key(messageId)],
    )
    // Runs even if the record did not change, so that a chat row that lags behind the saved
    // frontier still catches up.
    await this.projectFrontier(conversation, newest)
  }

  async pending(accountId: string): Promise<{ peerId: string; messageId: string }[]> {
    return this.database.all(
      `SELECT peer_id AS peerId,message_id AS messageId FROM ordinary_delivery_ack
       WHERE account_id=? ORDER BY peer_id`,
      [accountId],
    )
  }

  async continuation(conversation: Conversation): Promise<string | null> {
    return (await this.scan(conversation))?.continuation ?? null
  }

  async firstOfflineMessage(conversation: Conversation): Promise<string | null> {
    return (await this.scan(conversation))?.firstIncoming ?? null
  }

  /**
   * Ends the scan but keeps its first message for `firstOfflineMessage`.
   */
  discardContinuation(conversation: Conversation, continuation: string): Promise<void> {
    const { accountId, peerId } = conversation
    return this.database.transaction(async () => {
      const scan = await this.scan(conversation)
      // The scan may have moved on or ended since the caller read the continuation. Then the newer
      // state must stay, which is why the check and the write share a transaction.
      if (scan?.continuation !== continuation) return
      const { firstIncoming } = scan
      if (firstIncoming === null) await this.records.delete(accountId, deliveryScanKey(peerId))
      else await this.records.put(accountId, deliveryScanKey(peerId), { firstIncoming })
    })
  }

  /**
   * Stores how far the scan for messages that wait on the server has come. Part of the transaction that stores the
   * messages of the page, after them.
   */
  async notePage(page: DeliveryPage): Promise<void> {
    const { accountId, peerId, continuation, throughMessageId, frontier } = page
    // The frontier goes first, because `notePosition` compares with it: if the page reports 7 for
    // both, nothing is queued.
    if (frontier !== null) await this.moveFrontier(page, frontier)
    if (throughMessageId !== null) await this.notePosition(page, throughMessageId)
    // Without a continuation the scan is complete, so the whole record goes, including the first
    // message.
    if (continuation === null) {
      await this.records.delete(accountId, deliveryScanKey(peerId))
      await new HistoryRecoveryDao(this.database).dropSettledEvidence({ accountId, peerId })
      return
    }
    // The first page that has a message sets this value, and later pages only replace the
    // continuation. A value that `discardContinuation` left behind is kept, too.
    const firstIncoming = (await this.firstOfflineMessage(page)) ?? page.firstMessageId
    await this.records.put(accountId, deliveryScanKey(peerId), { continuation, firstIncoming })
  }

  /**
   * Queues the message although a scan may be unfinished, then drops the scan record. In one
   * transaction, so that the scan cannot vanish without the acknowledgement being queued.
   */
  finishJump(conversation: Conversation, messageId: string): Promise<void> {
    return this.database.transaction(async () => {
      await this.notePosition(conversation, messageId)
      await this.records.delete(conversation.accountId, deliveryScanKey(conversation.peerId))
    })
  }

  /**
   * `IS NOT` also compares nulls: a chat with neither id is not pending, while one with an
   * incoming message and no delivered one is.
   */
  async hasPendingConversation({ accountId, peerId }: Conversation): Promise<boolean> {
    const chat = await this.database.first(
      `SELECT 1 FROM chats WHERE user_account_id=? AND peer_id=?
         AND latest_incoming_message_id IS NOT delivered_through_message_id`,
      [accountId, peerId],
    )
    return chat !== null
  }

  /**
   * Copies the frontier to the chat row. It can clear the pending flag but never sets it, and
   * without a chat row it does nothing.
   */
  private async projectFrontier(conversation: Conversation, frontier: string): Promise<void> {
    const { accountId, peerId } = conversation
    const chat = await this.database.first<DeliveryColumns>(
      `SELECT delivered_through_message_id,latest_incoming_message_id,has_pending_delivery FROM chats
       WHERE user_account_id=? AND peer_id=?`,
      [accountId, peerId],
    )
    if (!chat) return
    const { latest_incoming_message_id: latest, delivered_through_message_id: delivered } = chat
    // The row may already be ahead of the given frontier, so the later of the two counts.
    const through = MessagePosition.later(frontier, delivered) ?? frontier
    // A message that was deleted or cleared will never be shown, so the chat does not wait for it.
    const isPending =
      chat.has_pending_delivery === 1 &&
      latest !== null &&
      MessagePosition.compare(latest, through) > 0 &&
      !(await this.controls.hidden(conversation, latest))
    // Skips the write if nothing would change, because each write raises `projection_version`.
    if (through === delivered && isPending === (chat.has_pending_delivery === 1)) return
    await this.database.run(
      `UPDATE chats SET projection_version=projection_version+1,delivered_through_message_id=?,has_pending_delivery=?
       WHERE user_account_id=? AND peer_id=?`,
      [through, isPending, accountId, peerId],
    )
  }

  private async scan({ accountId, peerId }: Conversation) {
    return this.records.get(accountId, deliveryScanKey(peerId), readScan)
  }
}

type DeliveryColumns = Pick<
  ChatRow,
  'delivered_through_message_id' | 'latest_incoming_message_id' | 'has_pending_delivery'
>

/**
 * Builds its own DAO from the database that it is handed, so the work needs nothing but the
 * conversation and the message id as input.
 */
export const applyDeliveryFrontier = defineDatabaseWork(
  'applyDeliveryFrontier',
  (database: AppDatabase, { conversation, messageId }: { conversation: Conversation; messageId: string }) =>
    new OrdinaryDeliveryDao(database).moveFrontier(conversation, messageId),
)
