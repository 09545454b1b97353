/*
 * Carries out edits, deletions and clearings of chats in the local database, whether they come
 * from the server or from the user. Changes from the server pass through `store`, which writes
 * them and the cursor in one transaction. Actions of the user queue a command for the server and
 * refresh the preview of the chat. Larger jobs are handed to `database.perform` with their input
 * and the current time, while short ones run directly in a transaction. Public methods go through
 * `run`, so that the guard sees their failures under one name.
 */
import type { SecureTimeService } from '@/application/device/secure_time_service'
import type { Guard } from '@/core/errors/guard'
import { FormatException } from '@/core/exceptions/format_exception'
import { orNull, parseJson, record } from '@/core/json/json_reader'
import type { ConversationChange, MessageChange } from '@/domain/chat/chats/chat_change'
import type { ConversationCommand, DeleteCommand, EditCommand } from '@/domain/chat/chats/chat_command'
import {
  type ApplyOptions,
  ChatMutationRepository,
  type QueueEditOutcome,
} from '@/domain/chat/chats/chat_mutation_repository'
import type { Conversation } from '@/domain/chat/chats/conversation'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import { conversationOf, type PrivateMessage } from '@/domain/chat/messages/private_message'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import { whileCurrent } from '@/platform/promises/while_current'
import { refreshPreview } from '../chats/chat_work'
import { ChatControlDao } from '../controls/chat_control_dao'
import { ConversationHeadDao } from '../controls/conversation_head_dao'
import { PendingCommandDao } from '../controls/pending_command_dao'
import { PendingEditDao } from '../controls/pending_edit_dao'
import {
  applyConversationChanges,
  applyMessageChanges,
  clearConversation,
  removeOldestMessages,
} from './change_work'
import { ChatChangeDao } from './chat_change_dao'
import { MessageRemovalDao } from './message_removal_dao'

/**
 * Keeps no state of its own besides its helpers: cursors, hidden messages and waiting commands all
 * live in the database.
 */
export class ChatMutationRepositoryImpl extends ChatMutationRepository {
  private readonly changes: ChatChangeDao
  private readonly controls: ChatControlDao
  private readonly heads: ConversationHeadDao
  private readonly commands: PendingCommandDao
  private readonly messages: MessageRemovalDao

  constructor(
    private readonly database: AppDatabase,
    private readonly time: SecureTimeService,
    private readonly guard: Guard,
  ) {
    super()
    // The helpers get the same database object that opens the transactions below, so that their
    // writes can belong to one transaction.
    this.changes = new ChatChangeDao(database)
    this.controls = new ChatControlDao(database)
    this.heads = new ConversationHeadDao(database)
    this.commands = new PendingCommandDao(database)
    this.messages = new MessageRemovalDao(database)
  }

  apply(
    conversation: Conversation,
    changes: readonly MessageChange[],
    options: ApplyOptions = {},
  ): Promise<void> {
    const { accountId, peerId } = conversation
    // Damaged edits are replaced in the input only. `store` gets the original list, whose event
    // ids are the same, so the cursor can pass a damaged edit.
    const input = { conversation, changes: changes.map((change) => this.withoutDamage(change)) }
    return this.run('apply', () =>
      this.store(accountId, changes, options, peerId, () =>
        this.database.perform(applyMessageChanges, { input, now: this.time.now() }),
      ),
    )
  }

  applyConversationChanges(
    accountId: string,
    changes: readonly ConversationChange[],
    options: ApplyOptions = {},
  ): Promise<void> {
    const input = { accountId, changes }
    return this.run('applyConversationChanges', async () => {
      // Has to happen before `store` opens its transaction. Inside it, the batches would hold the
      // database until the last one was done.
      for (const { peerUserId: peerId, boundary } of changes)
        await this.thinOut({ accountId, peerId }, boundary)
      // The missing scope selects the cursor of the whole account, because these changes can
      // concern several conversations. `apply` passes the peer instead.
      await this.store(accountId, changes, options, undefined, () =>
        this.database.perform(applyConversationChanges, { input, now: this.time.now() }),
      )
    })
  }

  /**
   * With a peer this is the position in the message changes of that conversation, without one the
   * position in the account's conversation changes. Null means that no replay has been recorded
   * yet.
   */
  cursor(accountId: string, peerId?: string): Promise<string | null> {
    return this.run('cursor', () => this.changes.cursor(accountId, peerId))
  }

  queueEdit(message: PrivateMessage, command: EditCommand, editedAt: number): Promise<QueueEditOutcome> {
    const conversation = conversationOf(message)
    return this.run('queueEdit', () =>
      this.database.transaction(async () => {
        const outcome = await new PendingEditDao(this.database).queue(message, command, editedAt)
        // For other outcomes the preview is left as it is. A queued edit and the new preview are
        // committed together, so the chat list cannot show the old text beside an edited message.
        if (outcome === 'queued') await this.refreshChat(conversation)
        return outcome
      }),
    )
  }

  /**
   * With a command, the deletion still has to reach the server, so the message is hidden and its
   * row kept. Without one, the row is removed at once.
   */
  deleteMessage(conversation: Conversation, messageId: string, command?: DeleteCommand): Promise<void> {
    return this.run('deleteMessage', () =>
      this.database.transaction(async () => {
        if (command) {
          // A message that is already hidden needs no second command, so a repeated tap ends here
          // without a write.
          if (await this.controls.hidden(conversation, messageId)) return
          // The command and the hiding share the transaction. If one could be stored without the
          // other, a message might vanish here but stay on the server.
          await this.commands.queueDeletion(conversation.accountId, command)
          await this.messages.hideMessage(conversation, messageId)
        } else {
          await this.messages.deleteMessage(conversation, messageId)
          // Works from the id alone, so the row may already be gone. Replies that quote the
          // message lose the quoted text.
          await this.messages.dropQuotes(conversation, [messageId])
        }
        // Comes last, because the preview is worked out from what the steps above have left.
        await this.refreshChat(conversation)
      }),
    )
  }

  clearChat(
    conversation: Conversation,
    boundary: string | null,
    command?: ConversationCommand,
    wordsIds?: readonly string[],
  ): Promise<void> {
    const input = { conversation, boundary, command, wordsIds }
    return this.run('clearChat', async () => {
      // A null boundary leaves no history to thin out, but the clearing itself still runs, for
      // example to remove drafts.
      if (boundary !== null) await this.thinOut(conversation, boundary)
      await this.database.perform(clearConversation, { input, now: this.time.now() })
    })
  }

  /**
   * Also answers for a message that was never stored: if its deletion arrived first, the result is
   * true.
   */
  hidden(conversation: Conversation, messageId: string): Promise<boolean> {
    return this.run('hidden', () => this.controls.hidden(conversation, messageId))
  }

  latestKnownMessageId(conversation: Conversation): Promise<string | null> {
    return this.run('latestKnownMessageId', () => this.heads.latestKnownMessageId(conversation))
  }

  private async refreshChat(conversation: Conversation): Promise<void> {
    await this.database.perform(refreshPreview, { input: conversation, now: this.time.now() })
  }

  /** Removes most of a long history in batches before it is cleared, so that other queries can run in between. */
  private async thinOut(conversation: Conversation, boundary: string): Promise<void> {
    const input = { conversation, boundary }
    // The body is empty because the work is done in the condition. With 2500 messages and batches
    // of 1000, two rounds remove 2000, and the third finds only 500, removes none and ends the
    // loop. The clearing that follows takes the rest.
    while (await this.database.perform(removeOldestMessages, { input, now: this.time.now() }));
  }

  /**
   * Applies the changes and, if the server has replayed them, moves the cursor. Stores nothing if `isCurrent` has
   * returned false.
   */
  private store(
    accountId: string,
    changes: readonly { readonly eventId: string | null }[],
    { isCurrent = () => true, replay = false }: ApplyOptions,
    scope: string | undefined,
    apply: () => Promise<unknown>,
  ): Promise<void> {
    // Wraps each step so that it rejects once the work is no longer wanted. The rejection leaves
    // the transaction callback, which rolls back what was written before.
    const still = whileCurrent(isCurrent)
    return this.database.transaction(async () => {
      await still(apply())
      // Moving the cursor for a live change would make the next replay start after changes that
      // have not arrived yet.
      if (!replay) return
      // Takes the latest event id whatever the order of the list, so events 12 and 11 give 12. An
      // empty list, or one without event ids, gives null and leaves the cursor alone.
      const newest = changes.map(({ eventId }) => eventId).reduce(MessagePosition.later, null)
      if (newest !== null) await still(this.changes.advanceCursor(accountId, newest, scope))
    })
  }

  /** Replaces an unreadable edit with a change that has no effect, so that it does not hold up the changes after it. */
  private withoutDamage(change: MessageChange): MessageChange {
    // Valid JSON is not enough: a plain string or number is no record and counts as damaged too.
    if (change.action !== 'edit' || parseJson(change.value, orNull(record))) return change
    this.guard.capture(
      new FormatException('An edited message is no JSON object'),
      'ChatMutationRepository.apply',
    )
    return { action: 'void', eventId: change.eventId, messageId: change.messageId }
  }

  /**
   * Takes a function instead of a promise, so that the guard surrounds the start of the work as
   * well. Errors still reach the caller.
   */
  private run<T>(operation: string, action: () => Promise<T>): Promise<T> {
    return this.guard.observe(action, `ChatMutationRepository.${operation}`)
  }
}
