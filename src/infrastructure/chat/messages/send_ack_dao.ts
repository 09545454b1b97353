import { MessagePosition } from '@/domain/chat/messages/message_position'
import { messageStatusValues } from '@/domain/chat/messages/message_status'
import type { SendAck, SendAckOutcome } from '@/domain/chat/messages/outbound_message_repository'
import { databaseNamespaceSettingKey } from '@/domain/settings/user_setting_keys'
import { AccountRecords } from '@/infrastructure/account/account_records'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import type { PrivateMessageRow } from '@/infrastructure/database/tables/private_messages'
import { ChatControlDao } from '../controls/chat_control_dao'
import { ConversationHeadDao } from '../controls/conversation_head_dao'
import { mergeReceived } from './merge_received'
import { PrivateMessageDao } from './private_message_dao'

export type SendAckRow =
  | {
      readonly outcome: 'confirmed' | 'matching'
      readonly message: PrivateMessageRow
      readonly presentationEligible: boolean
    }
  | { readonly outcome: Exclude<SendAckOutcome, 'confirmed' | 'matching'> }

/** Applies acknowledgements of own messages. They can come repeatedly, even for a message that has failed here. */
export class SendAckDao {
  private readonly messages: PrivateMessageDao
  private readonly records: AccountRecords
  private readonly controls: ChatControlDao
  private readonly heads: ConversationHeadDao

  constructor(private readonly database: AppDatabase) {
    this.messages = new PrivateMessageDao(database)
    this.records = new AccountRecords(database)
    this.controls = new ChatControlDao(database)
    this.heads = new ConversationHeadDao(database)
  }

  confirmSendAck(ack: SendAck, now: number): Promise<SendAckRow> {
    const { accountId, messageId, receiverId, clientKeyNamespace } = ack
    // Throws for an invalid id, before anything is read.
    const orderKey = MessagePosition.key(messageId)
    return this.database.transaction(async () => {
      if (clientKeyNamespace !== null) {
        const own = await this.records.getText(accountId, databaseNamespaceSettingKey)
        if (own !== clientKeyNamespace) return { outcome: 'invalidNamespace' }
      }
      const stored = await this.messages.findByLocalId(ack.localId)
      if (!stored) return { outcome: 'missing' }
      const isOwn = stored.user_account_id === accountId && stored.sender_id === accountId
      if (!isOwn || (receiverId !== null && receiverId !== stored.receiver_id)) {
        return { outcome: 'invalidScope' }
      }
      const isDraft = stored.message_id === null
      if (!isDraft && stored.message_id !== messageId) return { outcome: 'conflictingIdentity' }
      const message = isDraft ? await this.confirm(stored, ack, orderKey, now) : stored
      if (!message) return { outcome: 'serverIdCollision' }

      const conversation = { accountId, peerId: message.receiver_id }
      await this.heads.noteHead(conversation, messageId)
      const isOver = message.expires_at !== null && now >= message.expires_at
      return {
        outcome: isDraft ? 'confirmed' : 'matching',
        message,
        presentationEligible: !isOver && !(await this.controls.hidden(conversation, messageId)),
      }
    })
  }

  /** Returns null if the id belongs to another message, and not to a copy of the draft. */
  private async confirm(
    draft: PrivateMessageRow,
    { accountId, messageId, sentAt }: SendAck,
    orderKey: Uint8Array,
    now: number,
  ): Promise<PrivateMessageRow | null> {
    const copy = await this.messages.findByMessageId(accountId, messageId)
    if (copy && (copy.sender_id !== accountId || copy.receiver_id !== draft.receiver_id)) return null
    if (copy) await this.removeCopy(copy, draft)
    const confirmed = {
      message_id: messageId,
      server_order_key: orderKey,
      sent_at: sentAt,
      status: messageStatusValues.sentSuccess,
    }
    const known =
      copy &&
      mergeReceived({ ...draft, ...confirmed, expires_at: copy.expires_at }, copy, {
        now,
        fromHistory: false,
      })
    return this.messages.change(draft, { ...confirmed, ...known })
  }

  /**
   * The server can send an own message back, as if another device had written it, before it acknowledges the message.
   * This removes the copy. The draft stays, because the screens know it, and gets the details of the copy.
   */
  private async removeCopy(copy: PrivateMessageRow, draft: PrivateMessageRow): Promise<void> {
    await this.database.run('DELETE FROM private_messages WHERE id=?', [copy.id])
    await this.database.run(
      `UPDATE chats SET type_local_id=?,projection_version=projection_version+1
       WHERE user_account_id=? AND peer_id=? AND type_local_id=?`,
      [draft.id, draft.user_account_id, draft.receiver_id, copy.id],
    )
  }
}
