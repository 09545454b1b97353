import { DomainEventPublisher } from '@/application/abstractions/domain_event_publisher'
import { SecureTimeService } from '@/application/abstractions/secure_time_service'
import { ChatClearanceService } from '@/application/services/chat_clearance/chat_clearance_service'
import { MessageGarbageCollectorService } from '@/application/services/chat_clearance/message_garbage_collector_service'
import { FileAccessTokenResolver } from '@/application/services/file_transfer/file_access_token_resolver'
import { GetDecryptedLastMessagePreviewUseCase } from '@/application/use_cases/chat/get_decrypted_last_message_preview_use_case'
import { GetMessageFileTokenUseCase } from '@/application/use_cases/chat/get_message_file_token_use_case'
import { MarkChatAsReadUseCase } from '@/application/use_cases/chat/mark_chat_as_read_use_case'
import { UpsertChatUseCase } from '@/application/use_cases/chat/upsert_chat_use_case'
import { DecryptMessageListUseCase } from '@/application/use_cases/message_encryption/decrypt_message_list_use_case'
import { Guard } from '@/core/errors/guard'
import { AppHttpClient } from '@/core/network/app_http_client'
import { ChatRepository } from '@/domain/repositories/chat_repository'
import { PrivateMessageRepository } from '@/domain/repositories/private_message_repository'
import { UserSettingRepository } from '@/domain/repositories/user_setting_repository'
import { AppDatabase } from '@/infrastructure/data_sources/local/database/app_database'
import { ChatFileRemoteDataSource } from '@/infrastructure/data_sources/remote/chat_file_remote_data_source'
import { ChatRepositoryImpl } from '@/infrastructure/repositories/chat_repository_impl'
import { StartupTasks } from './startup_tasks'
import type { Subsystem } from './subsystem'

/** The list of conversations. */
export const chats: Subsystem = {
  register(services) {
    services.addClass(ChatFileRemoteDataSource, AppHttpClient)
    services.add(
      ChatRepository,
      (get) =>
        new ChatRepositoryImpl(
          get(AppDatabase),
          get(ChatFileRemoteDataSource),
          get(SecureTimeService),
          get(Guard),
        ),
    )
    services.addClass(UpsertChatUseCase, ChatRepository, DomainEventPublisher)
    services.addClass(MarkChatAsReadUseCase, ChatRepository, UpsertChatUseCase)
    services.addClass(GetDecryptedLastMessagePreviewUseCase, DecryptMessageListUseCase)
    services.addClass(GetMessageFileTokenUseCase, PrivateMessageRepository, ChatRepository)
    services.addClass(ChatClearanceService, UserSettingRepository)
    services.addClass(
      MessageGarbageCollectorService,
      ChatClearanceService,
      PrivateMessageRepository,
      ChatRepository,
      UserSettingRepository,
    )
  },

  start(get) {
    get(FileAccessTokenResolver).register('privateMessageFile', (file) =>
      get(GetMessageFileTokenUseCase).call(file),
    )
    get(StartupTasks).addAfterFirstFrame('MessageGarbageCollectorService', () =>
      get(MessageGarbageCollectorService).runForAllClearedChats(),
    )
  },
}
