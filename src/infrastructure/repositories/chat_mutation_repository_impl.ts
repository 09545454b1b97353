import { filter, type Observable } from 'rxjs'
import type { SecureTimeService } from '@/application/abstractions/secure_time_service'
import type { Guard } from '@/core/errors/guard'
import { FormatException } from '@/core/exceptions/format_exception'
import { whileCurrent } from '@/core/helpers/while_current'
import { orNull, parseJson, record } from '@/core/json/json_reader'
import type { ConversationChange, MessageChange } from '@/domain/entities/chat/chat_change'
import type { ChatReplyRemoval, ReplyRemovalBatch } from '@/domain/entities/chat/chat_reply_removal'
import type { Conversation } from '@/domain/entities/chat/conversation'
import { type PayloadMessage, parsePayload } from '@/domain/entities/private_messages/payload_message'
import { type ChangeOptions, ChatMutationRepository } from '@/domain/repositories/chat_mutation_repository'
import { MessagePosition } from '@/domain/value_objects/message_position'
import type { AppDatabase } from '@/infrastructure/data_sources/local/database/app_database'
import {
  applyConversationChanges,
  applyMessageChanges,
  ChatChangeDao,
} from '@/infrastructure/data_sources/local/database/daos/chat_changes/chat_change_dao'
import { ChatControlDao } from '@/infrastructure/data_sources/local/database/daos/chat_controls/chat_control_dao'
import { ConversationHeadDao } from '@/infrastructure/data_sources/local/database/daos/chat_controls/conversation_head_dao'
import { ReplyRemovals } from './reply_removals'

export class ChatMutationRepositoryImpl extends ChatMutationRepository {
  private readonly removals = new ReplyRemovals()
  private readonly changes: ChatChangeDao
  private readonly controls: ChatControlDao
  private readonly heads: ConversationHeadDao

  constructor(
    private readonly database: AppDatabase,
    private readonly time: SecureTimeService,
    private readonly guard: Guard,
  ) {
    super()
    this.changes = new ChatChangeDao(database)
    this.controls = new ChatControlDao(database)
    this.heads = new ConversationHeadDao(database)
  }

  apply(
    conversation: Conversation,
    changes: readonly MessageChange[],
    options: ChangeOptions = {},
  ): Promise<void> {
    const { accountId, peerId } = conversation
    const deleted = changes.filter(({ action }) => action === 'delete').map(({ messageId }) => messageId)
    const candidates = deleted.length > 0 ? [removalOf(peerId, deleted)] : []
    const sound = changes.map((change) => this.withoutDamage(change))
    return this.run('apply', () =>
      this.removals.announce(accountId, candidates, async () => {
        await this.store(accountId, changes, options, peerId, () =>
          this.database.perform(applyMessageChanges, {
            ...conversation,
            changes: sound,
            now: this.time.now(),
          }),
        )
        return candidates
      }),
    )
  }

  applyConversationChanges(
    accountId: string,
    changes: readonly ConversationChange[],
    options: ChangeOptions = {},
  ): Promise<void> {
    const toRemoval = ({ peerUserId, boundary }: ConversationChange) => removalOf(peerUserId, [], boundary)
    return this.run('applyConversationChanges', () =>
      this.removals.announce(accountId, changes.map(toRemoval), async () => {
        const applied = await this.store(accountId, changes, options, undefined, () =>
          this.database.perform(applyConversationChanges, { accountId, changes, now: this.time.now() }),
        )
        return applied.map(toRemoval)
      }),
    )
  }

  cursor(accountId: string, peerId?: string): Promise<string | null> {
    return this.run('cursor', () => this.changes.cursor(accountId, peerId))
  }

  get replyRemovals(): Observable<ReplyRemovalBatch> {
    return this.removals.batches
  }

  watchReplyRemovals({ accountId, peerId }: Conversation): Observable<ReplyRemovalBatch> {
    return this.replyRemovals.pipe(
      filter(
        (batch) =>
          batch.accountId === accountId && batch.candidates.some(({ peerUserId }) => peerUserId === peerId),
      ),
    )
  }

  hidden(conversation: Conversation, messageId: string): Promise<boolean> {
    return this.run('hidden', () => this.controls.hidden(conversation, messageId))
  }

  latestKnownMessageId(conversation: Conversation): Promise<string | null> {
    return this.run('latestKnownMessageId', () => this.heads.latestKnownMessageId(conversation))
  }

  editedPayload(accountId: string, messageId: string): Promise<PayloadMessage | null> {
    return this.run('editedPayload', async () => {
      const value = await this.changes.editedValue(accountId, messageId)
      return value === null ? null : parsePayload(value)
    })
  }

  /** The changes and the cursor behind them, unless nobody waits for them any more. */
  private store<T>(
    accountId: string,
    changes: readonly { readonly eventId: string | null }[],
    { isCurrent = () => true, replay = false }: ChangeOptions,
    scope: string | undefined,
    apply: () => Promise<T>,
  ): Promise<T> {
    const still = whileCurrent(isCurrent)
    return this.database.transaction(async () => {
      const applied = await still(apply())
      if (!replay) return applied
      const newest = changes.map(({ eventId }) => eventId).reduce(MessagePosition.later, null)
      if (newest !== null) await still(this.changes.advanceCursor(accountId, newest, scope))
      return applied
    })
  }

  /** An edit that nobody can read changes nothing, and does not keep those behind it from coming. */
  private withoutDamage(change: MessageChange): MessageChange {
    if (change.action !== 'edit' || parseJson(change.value, orNull(record))) return change
    this.guard.capture(
      new FormatException('An edited message is no JSON object'),
      'ChatMutationRepository.apply',
    )
    return { action: 'void', eventId: change.eventId, messageId: change.messageId }
  }

  private run<T>(operation: string, action: () => Promise<T>): Promise<T> {
    return this.guard.observe(action, `ChatMutationRepository.${operation}`)
  }
}

function removalOf(
  peerUserId: string,
  messageIds: readonly string[],
  boundary: string | null = null,
): ChatReplyRemoval {
  return { peerUserId, messageIds: new Set(messageIds), boundary, includesUnsent: false }
}
