import type { TextKey } from '@/core/texts/text_table'
import {
  fileArrivedValue,
  type MessageStatus,
  messageStatusValues,
} from '@/domain/chat/messages/message_status'
import type { OutboundDraft, OutboundSendClaim } from '@/domain/chat/messages/outbound_message_repository'
import { parseReplyStub } from '@/domain/chat/messages/reply_message_stub'
import { refusedTextKeyPrefix } from '@/domain/settings/user_setting_keys'
import { AccountRecords } from '@/infrastructure/account/account_records'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import type { PrivateMessageRow } from '@/infrastructure/database/tables/private_messages'
import { defineDatabaseWork } from '@/platform/database/database_work'
import { MessageRemovalDao } from '../changes/message_removal_dao'
import { ChatPreviewDao } from '../chats/chat_preview_dao'
import { PrivateMessageDao } from './private_message_dao'

const { sending, sentToServer, failed } = messageStatusValues

const isText = `status=${sending} AND type=0`
const hasItsFile = `status=${fileArrivedValue}`

/** The status of a message that can be sent now: a text at once, any other message only after its file was uploaded. */
const ready = `CASE type WHEN 0 THEN ${sending} ELSE ${fileArrivedValue} END`

const isIn = (status: MessageStatus) =>
  status === 'sending'
    ? `status IN (${sending},${fileArrivedValue})`
    : `status=${messageStatusValues[status]}`

/** Matches a draft by the account (?1), the peer (?2) and the local id (?3). Drafts have no server id yet. */
const isDraft = 'id=?3 AND user_account_id=?1 AND sender_id=?1 AND receiver_id=?2 AND message_id IS NULL'

/**
 * Tracks own messages on their way to the server. Each step requires the expected status, so of two callers only one
 * succeeds.
 */
export class OutboundMessageDao {
  constructor(private readonly database: AppDatabase) {}

  /** Returns messages that can be sent now, the oldest first. The `+` makes SQLite use the index of drafts. */
  getSendingMessages(accountId: string): Promise<PrivateMessageRow[]> {
    const drafts = 'SELECT * FROM private_messages WHERE message_id IS NULL AND +user_account_id=?1'
    return this.database.all(
      `${drafts} AND ${isText} UNION ALL ${drafts} AND ${hasItsFile} ORDER BY sent_at,id`,
      [accountId],
    )
  }

  transitionOutboundDraft(
    draft: OutboundDraft,
    expected: MessageStatus,
    next: MessageStatus,
  ): Promise<boolean> {
    return this.move(draft, isIn(expected), next === 'sending' ? ready : String(messageStatusValues[next]))
  }

  /** Marks the draft as failed, and removes its quote, so that it can be sent again without the quote. */
  async failWithoutQuote(draft: OutboundDraft): Promise<boolean> {
    const isFailed = await this.transitionOutboundDraft(draft, 'sending', 'failed')
    if (isFailed)
      await this.database.run('UPDATE private_messages SET reply_stub=NULL WHERE id=?', [draft.localId])
    return isFailed
  }

  /** Returns null unless the draft still waits for its file. */
  noteFileArrived(accountId: string, localId: number): Promise<PrivateMessageRow | null> {
    return this.database.first(
      `UPDATE private_messages SET status=${fileArrivedValue}
       WHERE id=? AND user_account_id=? AND sender_id=user_account_id AND message_id IS NULL AND type<>0
         AND status=${sending}
       RETURNING *`,
      [localId, accountId],
    )
  }

  /** Returns `claimed` to only one of several callers, so that they do not send the message twice. */
  async claimOutboundSend(draft: OutboundDraft): Promise<OutboundSendClaim> {
    if (await this.move(draft, `(${isText} OR ${hasItsFile})`, String(sentToServer))) return 'claimed'
    const inFlight = await this.database.first(
      `SELECT 1 FROM private_messages WHERE ${isDraft} AND status=${sentToServer}`,
      [draft.accountId, draft.peerId, draft.localId],
    )
    return inFlight ? 'inFlight' : 'rejected'
  }

  /** Unless `isFileThere` is set, the file counts as not uploaded, because the server may not have it any more. */
  claimFailedForRetry(
    accountId: string,
    localId: number,
    { isFileThere = false } = {},
  ): Promise<PrivateMessageRow | null> {
    return this.database.first(
      `UPDATE private_messages SET status=${isFileThere ? ready : sending}
       WHERE id=? AND user_account_id=? AND sender_id=user_account_id AND message_id IS NULL AND status=${failed}
       RETURNING *`,
      [localId, accountId],
    )
  }

  /**
   * Deletes the draft, and notes its file for deletion. With `expected`, does nothing if the draft has another status.
   */
  async deleteDraft(
    { accountId, peerId, localId }: OutboundDraft,
    expected?: MessageStatus,
  ): Promise<boolean> {
    const isExpected = expected ? `${isDraft} AND ${isIn(expected)}` : isDraft
    const values = [accountId, peerId, localId]
    await new MessageRemovalDao(this.database).captureMedia(isExpected, values)
    const { changes } = await this.database.run(`DELETE FROM private_messages WHERE ${isExpected}`, values)
    return changes === 1
  }

  private async move(
    { accountId, peerId, localId }: OutboundDraft,
    condition: string,
    status: string,
  ): Promise<boolean> {
    const { changes } = await this.database.run(
      `UPDATE private_messages SET status=${status} WHERE ${isDraft} AND ${condition}`,
      [accountId, peerId, localId],
    )
    return changes === 1
  }
}

interface Rejected {
  readonly draft: OutboundDraft
  /** What the user is told about the refusal. */
  readonly messageKey: TextKey
  readonly now: number
}

/**
 * Called when the server refuses a text because it does not allow the conversation. Removes the draft, and the chat if
 * it is empty then. Keeps the text, which returns to the input field later.
 */
export const rejectDraft = defineDatabaseWork(
  'rejectDraft',
  async (database: AppDatabase, { draft, messageKey, now }: Rejected) => {
    const { accountId, peerId, localId } = draft
    const text = await new PrivateMessageDao(database).findByLocalId(localId)
    const removed = await new OutboundMessageDao(database).deleteDraft(draft, 'sentToServer')
    if (!text || !removed) return false
    const answers = text.reply_stub === null ? null : parseReplyStub(text.reply_stub).messageId
    const refused = { kind: 'message', value: text.value, messageKey, answers }
    await new AccountRecords(database).put(accountId, refusedTextKeyPrefix(peerId) + localId, refused)
    await new ChatPreviewDao(database, now).reconcileRejectedPreview(draft)
    return true
  },
)

interface Discarded {
  readonly draft: OutboundDraft
  readonly expected?: MessageStatus
  readonly now: number
}

/** Deletes a draft that the user discards. With `expected`, does nothing if the draft has another status. */
export const discardDraft = defineDatabaseWork(
  'discardDraft',
  async (database: AppDatabase, { draft, expected, now }: Discarded) => {
    if (!expected) await new MessageRemovalDao(database).captureOpen('id=?', [draft.localId])
    const isRemoved = await new OutboundMessageDao(database).deleteDraft(draft, expected)
    if (isRemoved) await new ChatPreviewDao(database, now).refresh(draft)
    return isRemoved
  },
)
