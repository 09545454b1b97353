/*
 * Looks after messages with a limited lifetime on two paths. On the first, `nextExpiry` tells when
 * the next message is due, `expired` lists the due ones, and `removeExpired` deletes them with
 * their traces. On the second, `apply` checks an incoming edit or deletion against the stored
 * message before it changes anything. An edit that arrives before its message can be staged for
 * later. The class opens no transaction itself, so a caller that needs these steps to succeed or
 * fail together has to provide one.
 */
import type { Conversation } from '@/domain/chat/chats/conversation'
import type { TimedChange, TimedEdit } from '@/domain/chat/chats/timed_change'
import { latestTime } from '@/domain/chat/messages/timed_message_expiration'
import { mergeTimedText, readTimedTextEdit } from '@/domain/chat/messages/timed_text_edit'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import type { PrivateMessageRow } from '@/infrastructure/database/tables/private_messages'
import { ChatControlDao } from '../controls/chat_control_dao'
import { PendingEditDao } from '../controls/pending_edit_dao'
import { isEdit, messageOfCommand } from '../controls/stored_command'
import { MessageRemovalDao } from './message_removal_dao'

/**
 * Holds what is still needed after the row is gone: the local row id, the id on the server, and
 * the other side of the conversation.
 */
export interface ExpiredMessage {
  readonly id: number
  readonly messageId: string
  readonly peerId: string
}

/**
 * Shared by the queries below, which must bind the account as ?1 and the time as ?2. The limit is
 * inclusive: with `expires_at` 1000, a message is expired at 1000. Unseen messages, unsent ones
 * and notes to oneself do not match, and neither does a row whose `expires_at` is null.
 */
const isExpired = `user_account_id=?1 AND expires_at<=?2 AND ttl_seconds>0 AND seen_at IS NOT NULL
  AND message_id IS NOT NULL AND sender_id<>receiver_id`
/**
 * A row stores sender and receiver, so the peer is the receiver of a sent message and the sender
 * of a received one.
 */
const peer = 'CASE WHEN sender_id=user_account_id THEN receiver_id ELSE sender_id END'

/** Applies changes to timed messages, and removes those that have expired. */
export class TimedMessageDao {
  private readonly controls: ChatControlDao
  private readonly removals: MessageRemovalDao
  private readonly edits: PendingEditDao

  constructor(private readonly database: AppDatabase) {
    this.controls = new ChatControlDao(database)
    this.removals = new MessageRemovalDao(database)
    this.edits = new PendingEditDao(database)
  }

  /** Returns up to 100 expired messages, in the order in which they expired. */
  expired(accountId: string, now: number): Promise<ExpiredMessage[]> {
    return this.database.all(
      `SELECT id,message_id AS messageId,${peer} AS peerId FROM private_messages
       WHERE ${isExpired} ORDER BY expires_at LIMIT 100`,
      [accountId, now],
    )
  }

  /**
   * Uses the same condition as `expired`, but with the latest possible time as its limit, so that
   * messages due in the future match too. The result can lie in the past if a removal is overdue,
   * and is null if nothing is due.
   */
  async nextExpiry(accountId: string): Promise<number | null> {
    const next = await this.database.first<{ expires_at: number }>(
      `SELECT expires_at FROM private_messages WHERE ${isExpired} ORDER BY expires_at LIMIT 1`,
      [accountId, latestTime],
    )
    return next?.expires_at ?? null
  }

  /** Removes those of the messages that are still stored and have expired, and returns them. */
  async removeExpired(accountId: string, ids: readonly number[], now: number): Promise<ExpiredMessage[]> {
    await this.edits.pruneTimedEdits(accountId, now)
    // Tests the expiry again instead of relying on the ids, because a message may have changed or
    // gone since they were read.
    const isMeant = `${isExpired} AND id IN (SELECT value FROM json_each(?3))`
    // This subquery reads the rows that are about to go, so the statements that use it have to run
    // before the final DELETE.
    const isOfMeant = `IN (SELECT message_id FROM private_messages WHERE ${isMeant})`
    const values = [accountId, now, JSON.stringify(ids)]
    // Remembers the messages as deleted, so that they stay away if the server sends them again. An
    // existing entry is kept.
    await this.database.run(
      `INSERT OR IGNORE INTO chat_local_message_delete(account_id,peer_id,message_id,order_key,deleted)
       SELECT user_account_id,${peer},message_id,server_order_key,2 FROM private_messages WHERE ${isMeant}`,
      values,
    )
    // Queues outstanding receipts for seen messages and notes files for cleanup, both of which
    // need the rows to be there still.
    await this.removals.prepare(isMeant, values)
    // Matches delivery receipts by their `range_start`. The 'timed.seen' receipts that `prepare`
    // has just queued carry another value, so they survive and can still be sent.
    await this.database.run(
      `DELETE FROM chat_delivery_outbox WHERE account_id=?1 AND range_start=char(0) AND message_id ${isOfMeant}`,
      values,
    )
    await this.database.run(
      `DELETE FROM chat_pending_command WHERE account_id=?1 AND ${isEdit} AND ${messageOfCommand} ${isOfMeant}`,
      values,
    )
    // RETURNING reports the rows that were really deleted, so the result can be shorter than
    // `ids`.
    return this.database.all(
      `DELETE FROM private_messages WHERE ${isMeant} RETURNING id,message_id AS messageId,${peer} AS peerId`,
      values,
    )
  }

  /** Returns false if the change has no effect now, for example because the message has expired. */
  async apply(
    conversation: Conversation,
    change: TimedChange,
    isVerified: boolean,
    now: number,
  ): Promise<boolean> {
    const { accountId, peerId } = conversation
    const { messageId, actorUserId } = change
    // A change counts only if it comes from one of the two people in the conversation.
    if (![accountId, peerId].includes(actorUserId)) return false
    if (await this.controls.hidden(conversation, messageId, { timed: true })) return false
    const message = await this.database.first<PrivateMessageRow>(
      'SELECT * FROM private_messages WHERE user_account_id=? AND message_id=?',
      [accountId, messageId],
    )
    // The row was found by account and message id alone, so this also rejects a message of another
    // conversation, one without a lifetime, and one that has expired.
    if (message && !isActive(message, conversation, now)) return false
    if (change.action === 'edit') {
      if (message) return this.edit(message, change)
      // An edit without its message is kept only if it is verified, comes from the peer and has a
      // readable value. The result is false all the same, because no stored message has changed.
      const isForLater = isVerified && actorUserId === peerId && readTimedTextEdit(change.value) !== null
      if (isForLater) await this.edits.stageTimedEdit(conversation, messageId, { ...change }, now)
      return false
    }
    // From here on the change is a deletion. Without a stored message to compare it with, it has
    // to be verified.
    if (!message && !isVerified) return false
    // A verified deletion may concern a message that is not stored yet, so its mark is limited to
    // timed messages. An unverified one gets here only after `isActive` has confirmed the stored
    // message.
    await this.removals.deleteMessage(conversation, messageId, { timedOnly: isVerified })
    return true
  }

  private async edit(message: PrivateMessageRow, edit: TimedEdit): Promise<boolean> {
    const { id, user_account_id, sender_id, receiver_id, type, revision, ttl_seconds } = message
    const { actorUserId, messageRevision, editedAt } = edit
    // Only the sender can edit, and the revision must grow: with revision 1 stored, another edit
    // of revision 1 is ignored and revision 2 is accepted.
    if (sender_id !== actorUserId || type !== 0 || revision >= messageRevision) return false
    const value = mergeTimedText(message.value, ttl_seconds, edit.value)
    if (value === null) return false
    await this.database.run('UPDATE private_messages SET value=?,revision=?,edited_at=? WHERE id=?', [
      value,
      messageRevision,
      editedAt,
      id,
    ])
    // The account is the sender here, so the receiver is the peer. Its own waiting edits have to
    // go on from the revision just stored.
    if (sender_id === user_account_id) {
      const conversation = { accountId: user_account_id, peerId: receiver_id }
      await this.edits.goOnFrom(conversation, edit)
    }
    return true
  }
}

function isActive(message: PrivateMessageRow, { accountId, peerId }: Conversation, now: number): boolean {
  const { sender_id, receiver_id, ttl_seconds, expires_at } = message
  const isOfConversation =
    (sender_id === accountId && receiver_id === peerId) || (sender_id === peerId && receiver_id === accountId)
  // A missing `expires_at` counts as active, because no end has been set yet. At time 1000, a
  // message that expires at 1001 is active and one that expires at 1000 is not, which matches
  // `isExpired`.
  return isOfConversation && (ttl_seconds ?? 0) > 0 && (expires_at === null || expires_at > now)
}
