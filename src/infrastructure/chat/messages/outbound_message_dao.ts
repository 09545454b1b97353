import { type MessageStatus, messageStatusValues } from '@/domain/chat/messages/message_status'
import type { OutboundDraft, OutboundSendClaim } from '@/domain/chat/messages/outbound_message_repository'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import type { PrivateMessageRow } from '@/infrastructure/database/tables/private_messages'
import { defineDatabaseWork } from '@/platform/database/database_work'
import { MessageRemovalDao } from '../changes/message_removal_dao'
import { ChatPreviewDao } from '../chats/chat_preview_dao'

const { sending, sentToServer, failed } = messageStatusValues

/** ?1 to ?3 are account, peer and local id. Without a server id, the message is still a draft. */
const isDraft = 'id=?3 AND user_account_id=?1 AND sender_id=?1 AND receiver_id=?2 AND message_id IS NULL'

/** The way of own messages to the server. Every step is one statement that names the state it expects. */
export class OutboundMessageDao {
  constructor(private readonly database: AppDatabase) {}

  /** In the order in which they were written. The plus keeps SQLite on the index of drafts, of which there are few. */
  getSendingMessages(accountId: string): Promise<PrivateMessageRow[]> {
    return this.database.all(
      `SELECT * FROM private_messages WHERE message_id IS NULL AND status=${sending} AND +user_account_id=?
       ORDER BY sent_at,id`,
      [accountId],
    )
  }

  async transitionOutboundDraft(
    { accountId, peerId, localId }: OutboundDraft,
    expected: MessageStatus,
    next: MessageStatus,
  ): Promise<boolean> {
    const { changes } = await this.database.run(
      `UPDATE private_messages SET status=?4 WHERE ${isDraft} AND status=?5`,
      [accountId, peerId, localId, messageStatusValues[next], messageStatusValues[expected]],
    )
    return changes === 1
  }

  /** Only one caller is told to send: this is what keeps a message from going out twice. */
  async claimOutboundSend(draft: OutboundDraft): Promise<OutboundSendClaim> {
    if (await this.transitionOutboundDraft(draft, 'sending', 'sentToServer')) return 'claimed'
    const inFlight = await this.database.first(
      `SELECT 1 FROM private_messages WHERE ${isDraft} AND status=${sentToServer}`,
      [draft.accountId, draft.peerId, draft.localId],
    )
    return inFlight ? 'inFlight' : 'rejected'
  }

  claimFailedForRetry(accountId: string, localId: number): Promise<PrivateMessageRow | null> {
    return this.database.first(
      `UPDATE private_messages SET status=${sending}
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
    const isExpected = expected ? `${isDraft} AND status=${messageStatusValues[expected]}` : isDraft
    const values = [accountId, peerId, localId]
    await new MessageRemovalDao(this.database).captureMedia(isExpected, values)
    const { changes } = await this.database.run(`DELETE FROM private_messages WHERE ${isExpected}`, values)
    return changes === 1
  }
}

/** The server refused the conversation: the draft goes, and a chat that has nothing else with it. */
export const rejectDraft = defineDatabaseWork(
  'rejectDraft',
  async (database: AppDatabase, { draft, now }: { draft: OutboundDraft; now: number }) => {
    const removed = await new OutboundMessageDao(database).deleteDraft(draft, 'sentToServer')
    const removedChat = removed && (await new ChatPreviewDao(database, now).reconcileRejectedPreview(draft))
    return { removed, removedChat }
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
    const isRemoved = await new OutboundMessageDao(database).deleteDraft(draft, expected)
    if (isRemoved) await new ChatPreviewDao(database, now).refresh(draft)
    return isRemoved
  },
)
