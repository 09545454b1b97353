import { chatPreviewMarkers } from '@/domain/chat/chats/chat'
import type { ConversationChange } from '@/domain/chat/chats/chat_change'
import type { NewestMessages } from '@/domain/chat/chats/chat_command_repository'
import { emptyChat } from '@/domain/chat/chats/chat_preview'
import type { Conversation } from '@/domain/chat/chats/conversation'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import { takenBackKeyPrefix } from '@/domain/settings/user_setting_keys'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import { bytesToHex } from '@/platform/files/bytes'
import { toChatRow } from '../chats/chat_mapper'
import { ChatControlDao } from './chat_control_dao'
import { PendingCommandDao } from './pending_command_dao'
import { isClearing, type StoredClearing, undecided } from './stored_command'

/** Returns the message's position as SQLite's `hex` function writes it. */
const digitsOf = (messageId: string) => bytesToHex(MessagePosition.key(messageId)).toUpperCase()

/** Stores clearings of conversations that the server has not answered yet, or that wait for the user's decision. */
export class PendingClearingDao {
  private readonly commands: PendingCommandDao
  private readonly controls: ChatControlDao

  constructor(private readonly database: AppDatabase) {
    this.commands = new PendingCommandDao(database)
    this.controls = new ChatControlDao(database)
  }

  /**
   * Returns the newest message that the user means to clear now. This excludes incoming messages that are known only
   * from the server's list of conversations. `newest`: the newest message that is known here.
   */
  async meantThrough(conversation: Conversation, newest: string | null): Promise<string | null> {
    const chat = await this.database.first<Record<'told' | 'delivered' | 'stored', string | null>>(
      `SELECT latest_incoming_message_id AS told,delivered_through_message_id AS delivered,
         (SELECT message_id FROM chat_control_head WHERE account_id=?1 AND peer_id=?2) AS stored
       FROM chats WHERE user_account_id=?1 AND peer_id=?2`,
      [conversation.accountId, conversation.peerId],
    )
    if (!chat) return newest
    const { told, delivered, stored } = chat
    const here = MessagePosition.later(delivered, stored)
    const isHere = MessagePosition.later(here, told) === here
    return isHere || (await this.controls.hidden(conversation, told)) ? newest : here
  }

  /**
   * Holds a clearing back if messages were written since, or if the server cannot say (`newest` is null): the user then
   * decides. Returns false if the command can be sent.
   */
  async postponeOvertaken(
    conversation: Conversation,
    requestId: string,
    newest: NewestMessages | null,
    now: number,
  ): Promise<boolean> {
    const { accountId, peerId } = conversation
    const clearing = (await this.waiting(conversation)).find((command) => command.requestId === requestId)
    // The command was settled meanwhile.
    if (!clearing) return true
    if (newest && !(await this.isOvertaken(conversation, clearing, newest))) return false
    await this.commands.hold(accountId, requestId, undecided)
    // The user is asked in the chat list, so a chat that was deleted has to return there.
    const chat = { ...emptyChat(accountId, peerId), lastMessage: chatPreviewMarkers.historyCleared }
    await this.database.insertIfAbsent('chats', toChatRow({ ...chat, lastMessageTime: now }))
    return true
  }

  private async isOvertaken(
    conversation: Conversation,
    { clearedThrough }: StoredClearing,
    { incoming, own }: NewestMessages,
  ): Promise<boolean> {
    const isOwnNews = own !== null && !(await this.isTakenBack(conversation, own))
    const newest = isOwnNews ? MessagePosition.later(incoming, own) : incoming
    if (MessagePosition.later(clearedThrough, newest) !== clearedThrough) return true
    const received = await this.database.first(
      `SELECT 1 FROM private_messages WHERE user_account_id=?1 AND sender_id=?2 AND receiver_id=?1
         AND message_id IS NOT NULL AND server_order_key>?3 LIMIT 1`,
      [
        conversation.accountId,
        conversation.peerId,
        MessagePosition.keyOrNull(clearedThrough) ?? new Uint8Array(),
      ],
    )
    return received !== null
  }

  /** Whether the user's own message was, or may have been, deleted or cleared on this device. */
  private async isTakenBack(conversation: Conversation, messageId: string): Promise<boolean> {
    if (await this.controls.hidden(conversation, messageId)) return true
    const unconfirmed = await this.database.first(
      'SELECT 1 FROM user_settings WHERE user_account_id=? AND value=? AND instr(setting_key,?)=1 LIMIT 1',
      [conversation.accountId, conversation.peerId, takenBackKeyPrefix],
    )
    return unconfirmed !== null
  }

  /**
   * Called when the server has cleared the conversation up to `boundary`, for example for another device. Drops the
   * clearings that this has settled, because they could clear newer messages if they were sent again. Also drops those
   * that wait for the user's decision, if nothing is left to decide.
   */
  async settleCleared(
    conversation: Conversation,
    { action, boundary }: Pick<ConversationChange, 'action' | 'boundary'>,
  ): Promise<void> {
    const further = ({ clearedThrough }: StoredClearing) =>
      clearedThrough === null ? -1 : MessagePosition.compare(boundary, clearedThrough)
    // If the conversation was to be deleted for everyone, the clearing is not done yet, because the peer may still have
    // the messages.
    const isDone = (clearing: StoredClearing) =>
      clearing.action === action && (action === 'clear' || clearing.scope === 'me') && further(clearing) >= 0
    const done = (await this.waiting(conversation)).filter(isDone)
    for (const { requestId } of done) await this.commands.remove(conversation.accountId, requestId)
    const postponed = await this.waiting(conversation, undecided)
    const isDecided = postponed.some((clearing) => isDone(clearing) || further(clearing) > 0)
    if (done.length > 0 || isDecided) await this.dropUndecided(conversation)
    await this.keepCleared(conversation, boundary)
  }

  /** Keeps messages up to the boundary hidden, even if the server refuses a pending clearing later. */
  private async keepCleared(conversation: Conversation, boundary: string): Promise<void> {
    await this.database.run(
      `UPDATE chat_pending_command SET body=json_set(body,'$.clearedBefore',?3)
       WHERE account_id=?1 AND peer_id=?2 AND (error IS NULL OR error='${undecided}')
         AND ${isClearing} AND coalesce(json_extract(body,'$.clearedBefore'),'')<?3`,
      [conversation.accountId, conversation.peerId, digitsOf(boundary)],
    )
  }

  /** Returns the last clearing of each conversation that waits for the user's decision, by the peer's id. */
  async getUndecided(accountId: string): Promise<ReadonlyMap<string, StoredClearing>> {
    const clearings = await this.waiting({ accountId, peerId: null }, undecided)
    return new Map(clearings.map((clearing) => [clearing.peerUserId, clearing]))
  }

  /**
   * Drops the clearings that wait for the user's decision. Returns the position up to which the conversation was
   * cleared before them, as hexadecimal digits; null if there are none.
   */
  async dropUndecided(conversation: Conversation): Promise<string | null> {
    const [first] = await this.waiting(conversation, undecided)
    await this.database.run(
      `DELETE FROM chat_pending_command WHERE account_id=? AND peer_id=? AND error='${undecided}'`,
      [conversation.accountId, conversation.peerId],
    )
    return first?.clearedBefore ?? null
  }

  /**
   * Undoes a refused clearing. Sent messages except timed ones return with the history, unless they were cleared again.
   */
  async undo(conversation: Conversation, { clearedThrough, clearedBefore }: StoredClearing): Promise<void> {
    if (clearedThrough === null) return
    const { accountId, peerId } = conversation
    const position = MessagePosition.key(clearedThrough)
    // The next clearing takes over the state before this one, and restores it if the server refuses that clearing, too.
    const later = (await this.waiting(conversation)).find(
      (next) => next.clearedBefore === digitsOf(clearedThrough),
    )
    if (later) return this.commands.replace(accountId, { ...later, clearedBefore })
    await this.database.run(
      'UPDATE chat_local_clear SET order_key=unhex(?4) WHERE account_id=?1 AND peer_id=?2 AND order_key=?3',
      [accountId, peerId, position, clearedBefore],
    )
  }

  /**
   * Returns the clearings that wait for the server or, in the state `undecided`, for the user, the oldest first. A null
   * `peerId` means all chats.
   */
  private async waiting(
    { accountId, peerId }: { accountId: string; peerId: string | null },
    state: typeof undecided | null = null,
  ): Promise<StoredClearing[]> {
    const waiting = await this.commands.read(
      'SELECT body FROM chat_pending_command WHERE account_id=? AND peer_id=coalesce(?,peer_id) AND error IS ? ORDER BY rowid',
      [accountId, peerId, state],
    )
    return waiting.filter((command) => 'scope' in command)
  }
}
