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

/** What makes a message wait to be sent, with its file if it has one. */
const ready = `CASE type WHEN 0 THEN ${sending} ELSE ${fileArrivedValue} END`

const isIn = (status: MessageStatus) =>
  status === 'sending'
    ? `status IN (${sending},${fileArrivedValue})`
    : `status=${messageStatusValues[status]}`

/** ?1 to ?3 are account, peer and local id. Without a server id, the message is still a draft. */
const isDraft = 'id=?3 AND user_account_id=?1 AND sender_id=?1 AND receiver_id=?2 AND message_id IS NULL'

/** The way of own messages to the server. Every step is one statement that names the state it expects. */
export class OutboundMessageDao {
  constructor(private readonly database: AppDatabase) {}

  /** What is ready to go, in the order in which it was written. The plus keeps SQLite on the index of drafts. */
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

  /** It fails, and quotes nothing when it is tried again. */
  async failWithoutQuote(draft: OutboundDraft): Promise<boolean> {
    const isFailed = await this.transitionOutboundDraft(draft, 'sending', 'failed')
    if (isFailed)
      await this.database.run('UPDATE private_messages SET reply_stub=NULL WHERE id=?', [draft.localId])
    return isFailed
  }

  /** Null when that was known, or there is no such draft any more. */
  noteFileArrived(accountId: string, localId: number): Promise<PrivateMessageRow | null> {
    return this.database.first(
      `UPDATE private_messages SET status=${fileArrivedValue}
       WHERE id=? AND user_account_id=? AND sender_id=user_account_id AND message_id IS NULL AND type<>0
         AND status=${sending}
       RETURNING *`,
      [localId, accountId],
    )
  }

  /** Only one caller is told to send: this is what keeps a message from going out twice. */
  async claimOutboundSend(draft: OutboundDraft): Promise<OutboundSendClaim> {
    if (await this.move(draft, `(${isText} OR ${hasItsFile})`, String(sentToServer))) return 'claimed'
    const inFlight = await this.database.first(
      `SELECT 1 FROM private_messages WHERE ${isDraft} AND status=${sentToServer}`,
      [draft.accountId, draft.peerId, draft.localId],
    )
    return inFlight ? 'inFlight' : 'rejected'
  }

  /** Whether its file is still there has to be found out again, unless the message has only just been lost. */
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

  /** Only in the expected state, if one is given; with its file. */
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
  /** What its user is told of it. */
  readonly messageKey: TextKey
  readonly now: number
}

/**
 * The server does not allow the conversation: the text goes, and a chat that has nothing else with it. Its words wait to
 * return to the field.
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

/** The user takes a draft back. */
export const discardDraft = defineDatabaseWork(
  'discardDraft',
  async (database: AppDatabase, { draft, expected, now }: Discarded) => {
    if (!expected) await new MessageRemovalDao(database).captureOpen('id=?', [draft.localId])
    const isRemoved = await new OutboundMessageDao(database).deleteDraft(draft, expected)
    if (isRemoved) await new ChatPreviewDao(database, now).refresh(draft)
    return isRemoved
  },
)
