import { GetDecryptedLastMessagePreviewUseCase } from '@/application/chat/chats/get_decrypted_last_message_preview_use_case'
import { GetMessageFileTokenUseCase } from '@/application/chat/chats/get_message_file_token_use_case'
import { ChatClearanceService } from '@/application/chat/clearing/chat_clearance_service'
import { MessageGarbageCollectorService } from '@/application/chat/clearing/message_garbage_collector_service'
import { DecryptMessageListUseCase } from '@/application/chat/encryption/decrypt_message_list_use_case'
import { SecureTimeService } from '@/application/device/secure_time_service'
import { FileAccessTokenResolver } from '@/application/media/file_transfer/file_access_token_resolver'
import { StartupTasks } from '@/composition/start/startup_tasks'
import type { Subsystem } from '@/composition/subsystem'
import { Guard } from '@/core/errors/guard'
import { AppHttpClient } from '@/core/network/app_http_client'
import { ChatRepository } from '@/domain/chat/chats/chat_repository'
import { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import { UserSettingRepository } from '@/domain/settings/user_setting_repository'
import { ChatRepositoryImpl } from '@/infrastructure/chat/chats/chat_repository_impl'
import { AppDatabase } from '@/infrastructure/database/app_database'
import { ChatFileRemoteDataSource } from '@/infrastructure/media/chat_file_remote_data_source'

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
