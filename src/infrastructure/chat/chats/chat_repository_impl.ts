import type { Observable } from 'rxjs'
import type { SecureTimeService } from '@/application/device/secure_time_service'
import type { Guard } from '@/core/errors/guard'
import type { Result } from '@/core/errors/result'
import type { Chat, ListedChat } from '@/domain/chat/chats/chat'
import {
  type ChatPageCursor,
  ChatRepository,
  type MessageFile,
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

  getChatByPeerId(conversation: Conversation): Promise<Result<Chat | null>> {
    return this.run('getChatByPeerId', () => this.chats.getByUserAndPeer(conversation))
  }

  getChatsPageForUser(accountId: string, after?: ChatPageCursor): Promise<Result<ListedChat[]>> {
    return this.run('getChatsPageForUser', () => this.chats.getPageForUser(accountId, after))
  }

  get changedRows(): Observable<ReadonlySet<number>> {
    return this.database.watchRows('chats')
  }

  getChatsInRows(accountId: string, rows: ReadonlySet<number>): Promise<Result<ListedChat[]>> {
    return this.run('getChatsInRows', () => this.chats.getInRows(accountId, rows))
  }

  markAsRead(conversation: Conversation): Promise<Result<void>> {
    return this.perform(markAsRead, conversation)
  }

  mergeRecoveredChats(recovered: readonly RecoveredChat[]): Promise<Result<Chat[]>> {
    return this.perform(mergeRecoveredChats, recovered)
  }

  refreshPreview(conversation: Conversation): Promise<Result<void>> {
    return this.perform(refreshPreview, conversation)
  }

  getFileAccessToken(file: MessageFile, source: FileRequestSource): Promise<Result<string>> {
    return this.run('getFileAccessToken', () => this.files.getFileAccessToken(file, source))
  }

  private perform<Input, Output>(
    work: DatabaseWork<AppDatabase, { input: Input; now: number }, Output>,
    input: Input,
  ): Promise<Result<Output>> {
    return this.run(work.name, () => this.database.perform(work, { input, now: this.clock.now() }))
  }

  private run<T>(operation: string, action: () => Promise<T>): Promise<Result<T>> {
    return this.guard.runAsync(action, { context: `ChatRepository.${operation}` })
  }
}
