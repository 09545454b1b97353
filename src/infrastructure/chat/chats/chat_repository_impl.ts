import type { Observable } from 'rxjs'
import type { SecureTimeService } from '@/application/device/secure_time_service'
import type { Guard } from '@/core/errors/guard'
import type { Result } from '@/core/errors/result'
import type { Chat, ListedChat } from '@/domain/chat/chats/chat'
import {
  type ChatPageCursor,
  ChatRepository,
  type MessageFileReference,
  type RecoveredChat,
} from '@/domain/chat/chats/chat_repository'
import type { Conversation } from '@/domain/chat/chats/conversation'
import type { FileRequestSource } from '@/domain/media/file_request_source'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import type { ChatFileRemoteDataSource } from '@/infrastructure/media/chat_file_remote_data_source'
import type { DatabaseWork } from '@/platform/database/database_work'
import { ChatDao } from './chat_dao'
import { markAsRead, mergeRecoveredChats, refreshPreview } from './chat_work'

export class ChatRepositoryImpl extends ChatRepository {
  private readonly chats: ChatDao

  constructor(
    private readonly database: AppDatabase,
    private readonly files: Pick<ChatFileRemoteDataSource, 'getFileAccessToken'>,
    private readonly clock: Pick<SecureTimeService, 'now'>,
    private readonly guard: Guard,
  ) {
    super()
    this.chats = new ChatDao(database, (reason) => guard.capture(reason, 'ChatRepository.damagedChat'))
  }

  getChatByPeerId(conversation: Conversation): Promise<Chat | null> {
    return this.run('getChatByPeerId', () => this.chats.getByUserAndPeer(conversation))
  }

  getChatsPageForUser(accountId: string, after?: ChatPageCursor): Promise<ListedChat[]> {
    return this.run('getChatsPageForUser', () => this.chats.getPageForUser(accountId, after))
  }

  get changedRows(): Observable<ReadonlySet<number>> {
    return this.database.watchRows('chats')
  }

  getChatsInRows(accountId: string, rows: ReadonlySet<number>): Promise<ListedChat[]> {
    return this.run('getChatsInRows', () => this.chats.getInRows(accountId, rows))
  }

  markAsRead(conversation: Conversation): Promise<void> {
    return this.perform(markAsRead, conversation)
  }

  mergeRecoveredChats(recovered: readonly RecoveredChat[]): Promise<Chat[]> {
    return this.perform(mergeRecoveredChats, recovered)
  }

  refreshPreview(conversation: Conversation): Promise<void> {
    return this.perform(refreshPreview, conversation)
  }

  getFileAccessToken(file: MessageFileReference, source: FileRequestSource): Promise<Result<string>> {
    return this.guard.runAsync(() => this.files.getFileAccessToken(file, source), {
      context: 'ChatRepository.getFileAccessToken',
    })
  }

  private perform<Input, Output>(
    work: DatabaseWork<AppDatabase, { input: Input; now: number }, Output>,
    input: Input,
  ): Promise<Output> {
    return this.run(work.name, () => this.database.perform(work, { input, now: this.clock.now() }))
  }

  private run<T>(operation: string, action: () => Promise<T>): Promise<T> {
    return this.guard.observe(action, `ChatRepository.${operation}`)
  }
}
