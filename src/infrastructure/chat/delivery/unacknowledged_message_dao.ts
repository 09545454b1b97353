import type { Conversation } from '@/domain/chat/chats/conversation'
import type { GapBound, PendingMessageGap } from '@/domain/chat/messages/pending_message_gap'
import { takenBackKeyPrefix } from '@/domain/settings/user_setting_keys'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import type { PrivateMessageRow } from '@/infrastructure/database/tables/private_messages'

type OwnMessage = Pick<PrivateMessageRow, 'id' | 'message_id' | 'sent_at' | 'status'>

const isToReceiver = 'user_account_id=?1 AND sender_id=user_account_id AND receiver_id=?2'

/** Finds own messages that were sent to the server, which has not acknowledged them yet. */
export class UnacknowledgedMessageDao {
  constructor(private readonly database: AppDatabase) {}

  /** Returns where acknowledgements are missing, ordered by receiver and then by message. */
  async getPendingMessageGaps(accountId: string): Promise<PendingMessageGap[]> {
    const receivers = await this.database.all<{ receiverId: string; oldest: number; newest: number }>(
      `SELECT receiver_id AS receiverId,MIN(id) AS oldest,MAX(id) AS newest FROM private_messages
       WHERE +user_account_id=?1 AND sender_id=?1 AND status=1 AND message_id IS NULL
       GROUP BY receiver_id ORDER BY receiver_id`,
      [accountId],
    )
    const gaps: PendingMessageGap[] = []
    for (const { receiverId, oldest, newest } of receivers) {
      // Reads from the last acknowledged message before the waiting ones to the first acknowledged one after them.
      const messages = await this.database.all<OwnMessage>(
        `SELECT id,message_id,sent_at,status FROM private_messages WHERE ${isToReceiver}
           AND id>=IFNULL((SELECT id FROM private_messages
             WHERE ${isToReceiver} AND id<?3 AND message_id IS NOT NULL ORDER BY id DESC LIMIT 1),?3)
           AND id<=IFNULL((SELECT id FROM private_messages
             WHERE ${isToReceiver} AND id>?4 AND message_id IS NOT NULL ORDER BY id LIMIT 1),?4)
         ORDER BY id`,
        [accountId, receiverId, oldest, newest],
      )
      gaps.push(...findGaps(receiverId, messages))
    }
    return gaps
  }

  /** Returns the local ids of up to 1000 waiting messages between two local ids, including these. */
  async getPendingLocalIdsInGap(
    { accountId, peerId }: Conversation,
    startLocalId: number | null,
    endLocalId: number | null,
  ): Promise<number[]> {
    const waiting = await this.database.all<{ id: number }>(
      `SELECT id FROM private_messages
       WHERE user_account_id=?1 AND sender_id=?1 AND receiver_id=?2 AND message_id IS NULL AND status=1
         AND id BETWEEN ?3 AND ?4 ORDER BY id LIMIT 1000`,
      [accountId, peerId, startLocalId ?? 0, endLocalId ?? Number.MAX_SAFE_INTEGER],
    )
    return waiting.map(({ id }) => id)
  }

  /** Returns messages that the user deleted before the server had acknowledged them. */
  getTakenBack(accountId: string): Promise<{ receiverId: string; localId: number }[]> {
    return this.database.all(
      `SELECT value AS receiverId,CAST(substr(setting_key,length(?2)+1) AS INTEGER) AS localId FROM user_settings
       WHERE user_account_id=?1 AND substr(setting_key,1,length(?2))=?2`,
      [accountId, takenBackKeyPrefix],
    )
  }

  /** Marks messages that the server never got as failed. Returns only those that were still waiting. */
  async markReconciliationMissing(
    { accountId, peerId }: Conversation,
    localIds: readonly number[],
  ): Promise<number[]> {
    await this.database.run(
      `DELETE FROM user_settings
       WHERE user_account_id=? AND setting_key IN (SELECT ?||value FROM json_each(?))`,
      [accountId, takenBackKeyPrefix, JSON.stringify(localIds)],
    )
    const failed = await this.database.all<{ id: number }>(
      `UPDATE private_messages SET status=5
       WHERE user_account_id=?1 AND sender_id=?1 AND receiver_id=?2 AND message_id IS NULL AND status=1
         AND id IN (SELECT value FROM json_each(?3))
       RETURNING id`,
      [accountId, peerId, JSON.stringify(localIds)],
    )
    return failed.map(({ id }) => id)
  }
}

/** Expects all messages to one receiver in the range, the oldest first. */
function findGaps(receiverId: string, messages: readonly OwnMessage[]): PendingMessageGap[] {
  const bounds = messages.map(({ id, message_id, sent_at }, i): GapBound | null =>
    message_id === null ? null : { localId: id, messageId: message_id, sentAt: sent_at, rowSeq: i + 1 },
  )
  return messages.flatMap((message, i) => {
    if (!isWaiting(message) || isWaiting(messages[i - 1])) return []
    const start = bounds.slice(0, i).findLast((bound) => bound !== null) ?? null
    const end = bounds.slice(i).find((bound) => bound !== null) ?? null
    return [{ receiverId, start, end }]
  })
}

function isWaiting(message: OwnMessage | undefined): boolean {
  return message?.status === 1 && message.message_id === null
}
