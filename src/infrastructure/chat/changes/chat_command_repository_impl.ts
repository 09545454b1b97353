import type { Observable } from 'rxjs'
import type { SecureTimeService } from '@/application/device/secure_time_service'
import type { Guard } from '@/core/errors/guard'
import { orNull, parseJson } from '@/core/json/json_reader'
import { type ChatCommand, type ConversationCommand, readChatCommand } from '@/domain/chat/chats/chat_command'
import { ChatCommandRepository, type NewestMessages } from '@/domain/chat/chats/chat_command_repository'
import type { Conversation } from '@/domain/chat/chats/conversation'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import { refreshPreview } from '../chats/chat_work'
import { ChatControlDao } from '../controls/chat_control_dao'
import { PendingCommandDao } from '../controls/pending_command_dao'

export class ChatCommandRepositoryImpl extends ChatCommandRepository {
  private readonly commands: PendingCommandDao
  private readonly controls: ChatControlDao

  constructor(
    private readonly database: AppDatabase,
    private readonly time: SecureTimeService,
    private readonly guard: Guard,
  ) {
    super()
    this.commands = new PendingCommandDao(database)
    this.controls = new ChatControlDao(database)
  }

  pending(accountId: string): Promise<ChatCommand[]> {
    return this.run('pending', async () => {
      const readable: ChatCommand[] = []
      for (const { requestId, body } of await this.commands.pending(accountId)) {
        try {
          readable.push(parseJson(body, readChatCommand, 'Command'))
        } catch (error) {
          // Nobody can send it any more, and the others must not wait for it.
          this.guard.capture(error, 'ChatCommandRepository.pending')
          await this.reject(accountId, requestId, 'damaged')
        }
      }
      return readable
    })
  }

  settle(accountId: string, requestId: string): Promise<void> {
    return this.run('settle', () =>
      this.database.transaction(() => this.commands.settle(accountId, requestId)),
    )
  }

  reject(accountId: string, requestId: string, code: string): Promise<void> {
    const now = this.time.now()
    return this.run('reject', () =>
      this.database.transaction(async () => {
        const peerId = await this.commands.reject(accountId, requestId, code, now)
        if (peerId === null) return
        await this.database.perform(refreshPreview, { input: { accountId, peerId }, now })
      }),
    )
  }

  postponeOvertaken(
    accountId: string,
    { requestId, peerUserId: peerId }: ConversationCommand,
    newest: NewestMessages,
  ): Promise<boolean> {
    return this.run('postponeOvertaken', () =>
      this.commands.postponeOvertaken({ accountId, peerId }, requestId, newest),
    )
  }

  watchUndecided(conversation: Conversation): Observable<ConversationCommand | null> {
    return this.database.watch(['chat_pending_command'], async () => {
      const body = await this.commands.undecided(conversation)
      const command = body === null ? null : parseJson(body, orNull(readChatCommand))
      return command && 'scope' in command ? command : null
    })
  }

  dropUndecided(conversation: Conversation): Promise<void> {
    return this.run('dropUndecided', async () => void (await this.commands.dropUndecided(conversation)))
  }

  hasUnresolvedControl(conversation: Conversation): Promise<boolean> {
    return this.run('hasUnresolvedControl', () => this.controls.hasUnresolvedControl(conversation))
  }

  private run<T>(operation: string, action: () => Promise<T>): Promise<T> {
    return this.guard.observe(action, `ChatCommandRepository.${operation}`)
  }
}
