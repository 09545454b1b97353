import type { Observable } from 'rxjs'
import type { SecureTimeService } from '@/application/device/secure_time_service'
import type { Guard } from '@/core/errors/guard'
import { parseJson } from '@/core/json/json_reader'
import { type ChatCommand, type ConversationCommand, readChatCommand } from '@/domain/chat/chats/chat_command'
import { ChatCommandRepository, type NewestMessages } from '@/domain/chat/chats/chat_command_repository'
import type { Conversation } from '@/domain/chat/chats/conversation'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import { refreshPreview } from '../chats/chat_work'
import { ChatControlDao } from '../controls/chat_control_dao'
import { PendingClearingDao } from '../controls/pending_clearing_dao'
import { PendingCommandDao } from '../controls/pending_command_dao'
import { PendingEditDao } from '../controls/pending_edit_dao'
import type { StoredCommand } from '../controls/stored_command'

export class ChatCommandRepositoryImpl extends ChatCommandRepository {
  private readonly commands: PendingCommandDao
  private readonly edits: PendingEditDao
  private readonly clearings: PendingClearingDao
  private readonly controls: ChatControlDao

  constructor(
    private readonly database: AppDatabase,
    private readonly time: SecureTimeService,
    private readonly guard: Guard,
  ) {
    super()
    this.commands = new PendingCommandDao(database)
    this.edits = new PendingEditDao(database)
    this.clearings = new PendingClearingDao(database)
    this.controls = new ChatControlDao(database)
  }

  pending(accountId: string): Promise<ChatCommand[]> {
    return this.run('pending', async () => {
      const readable: ChatCommand[] = []
      for (const { requestId, body } of await this.commands.pending(accountId)) {
        try {
          readable.push(parseJson(body, readChatCommand, 'Command'))
        } catch (error) {
          // A damaged command can never be sent, and must not hold up the others.
          this.guard.capture(error, 'ChatCommandRepository.pending')
          await this.reject(accountId, requestId, 'damaged')
        }
      }
      return readable
    })
  }

  settle(accountId: string, requestId: string): Promise<void> {
    return this.run('settle', () =>
      this.database.transaction(async () => {
        const settled = await this.commands.find(accountId, requestId)
        if (settled) await this.finish(accountId, settled)
        await this.commands.remove(accountId, requestId)
      }),
    )
  }

  private finish(accountId: string, command: StoredCommand): Promise<unknown> {
    const conversation = { accountId, peerId: command.peerUserId }
    if (command.action === 'delete') return this.commands.settleDeletion(conversation, command.messageId)
    if (command.action === 'edit') return this.edits.confirm(conversation, command)
    // Drops earlier clearings that still wait for the user's decision, because the confirmed one covers more messages.
    return this.clearings.dropUndecided(conversation)
  }

  reject(accountId: string, requestId: string, code: string): Promise<void> {
    const now = this.time.now()
    return this.run('reject', () =>
      this.database.transaction(async () => {
        const rejected = await this.commands.hold(accountId, requestId, code)
        if (!rejected) return
        const conversation = { accountId, peerId: rejected.peerUserId }
        if (rejected.action === 'edit') await this.edits.undo(conversation, rejected, code, now)
        else if ('scope' in rejected) await this.clearings.undo(conversation, rejected)
        else await this.commands.undoDeletion(conversation, rejected.messageId)
        await this.database.perform(refreshPreview, { input: conversation, now })
      }),
    )
  }

  postponeOvertaken(
    accountId: string,
    { requestId, peerUserId: peerId }: ConversationCommand,
    newest: NewestMessages | null,
  ): Promise<boolean> {
    const now = this.time.now()
    return this.run('postponeOvertaken', () =>
      this.database.transaction(() =>
        this.clearings.postponeOvertaken({ accountId, peerId }, requestId, newest, now),
      ),
    )
  }

  watchUndecided(accountId: string): Observable<ReadonlyMap<string, ConversationCommand>> {
    return this.database.watch(['chat_pending_command'], () => this.clearings.getUndecided(accountId))
  }

  dropUndecided(conversation: Conversation): Promise<void> {
    return this.run('dropUndecided', async () => void (await this.clearings.dropUndecided(conversation)))
  }

  hasUnresolvedControl(conversation: Conversation): Promise<boolean> {
    return this.run('hasUnresolvedControl', () => this.controls.hasUnresolvedControl(conversation))
  }

  private run<T>(operation: string, action: () => Promise<T>): Promise<T> {
    return this.guard.observe(action, `ChatCommandRepository.${operation}`)
  }
}
