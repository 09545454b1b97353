import { AuthStateManager } from '@/application/abstractions/auth_state_manager'
import { ImageProcessingService } from '@/application/abstractions/image_processing_service'
import { MediaEncryptionService } from '@/application/abstractions/media_encryption_service'
import { SecureTimeService } from '@/application/abstractions/secure_time_service'
import { VideoProcessingService } from '@/application/abstractions/video_processing_service'
import { FileTransferService } from '@/application/services/file_transfer/file_transfer_service'
import { MediaMessageStore } from '@/application/services/media/media_message_store'
import { MediaOperationGuard } from '@/application/services/media/media_operation_guard'
import { MediaPipelineReporter } from '@/application/services/media/media_pipeline_reporter'
import { OutboundQueue } from '@/application/services/sending/outbound_queue'
import { DecryptMessageListUseCase } from '@/application/use_cases/message_encryption/decrypt_message_list_use_case'
import { EncryptMessageUseCase } from '@/application/use_cases/message_encryption/encrypt_message_use_case'
import { DownloadMessageFileUseCase } from '@/application/use_cases/message_files/download_message_file_use_case'
import type { MessageFileServices } from '@/application/use_cases/message_files/message_file_services'
import { MessageFileTransfers } from '@/application/use_cases/message_files/message_file_transfers'
import { PrepareReportMediaUseCase } from '@/application/use_cases/message_files/prepare_report_media_use_case'
import { PreviewMessageFileUseCase } from '@/application/use_cases/message_files/preview_message_file_use_case'
import { RemovedMediaCleaner } from '@/application/use_cases/message_files/removed_media_cleaner'
import { SendMediaMessageUseCase } from '@/application/use_cases/message_files/send_media_message_use_case'
import { sendUploadedMessages } from '@/application/use_cases/message_files/send_uploaded_messages'
import { UploadMessageFileUseCase } from '@/application/use_cases/message_files/upload_message_file_use_case'
import { SendPrivateMessageUseCase } from '@/application/use_cases/private_message/send_private_message_use_case'
import { Guard } from '@/core/errors/guard'
import { NetworkAvailability } from '@/domain/ports/network_availability'
import { FileRepository } from '@/domain/repositories/file_repository'
import { PrivateMessageRepository } from '@/domain/repositories/private_message_repository'
import { RemovedMediaRepository } from '@/domain/repositories/removed_media_repository'
import { UserSettingRepository } from '@/domain/repositories/user_setting_repository'
import { AppDatabase } from '@/infrastructure/data_sources/local/database/app_database'
import { PrivateMessageReader } from '@/infrastructure/repositories/private_message_reader'
import { RemovedMediaRepositoryImpl } from '@/infrastructure/repositories/removed_media_repository_impl'
import { PrivateFiles } from '@/platform/files/private_files'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { StartupTasks } from './startup_tasks'
import type { Subsystem } from './subsystem'

const common = (get: Lookup): MessageFileServices => ({
  messages: get(PrivateMessageRepository),
  descriptions: get(MediaMessageStore),
  files: get(PrivateFiles),
  encryption: get(MediaEncryptionService),
  repository: get(FileRepository),
  transfers: get(FileTransferService),
  operations: get(MediaOperationGuard),
  reporter: get(MediaPipelineReporter),
  accounts: get(AuthStateManager),
  time: get(SecureTimeService),
  guard: get(Guard),
  images: () => get(ImageProcessingService),
  videos: () => get(VideoProcessingService),
})

/** Pictures, videos and voices in private messages. */
export const messageFiles: Subsystem = {
  register(services) {
    services.addClass(
      MediaMessageStore,
      PrivateMessageRepository,
      DecryptMessageListUseCase,
      EncryptMessageUseCase,
    )
    services.add(
      SendMediaMessageUseCase,
      (get) => new SendMediaMessageUseCase(common(get), get(SendPrivateMessageUseCase)),
    )
    services.add(PreviewMessageFileUseCase, (get) => new PreviewMessageFileUseCase(common(get)))
    services.add(UploadMessageFileUseCase, (get) => new UploadMessageFileUseCase(common(get)))
    services.add(DownloadMessageFileUseCase, (get) => new DownloadMessageFileUseCase(common(get)))
    services.add(
      MessageFileTransfers,
      (get) =>
        new MessageFileTransfers({
          ...common(get),
          preview: get(PreviewMessageFileUseCase),
          upload: get(UploadMessageFileUseCase),
          download: get(DownloadMessageFileUseCase),
          network: get(NetworkAvailability),
          settings: get(UserSettingRepository),
        }),
    )
    services.add(
      PrepareReportMediaUseCase,
      (get) => new PrepareReportMediaUseCase(common(get), get(DownloadMessageFileUseCase)),
    )
    services.add(
      RemovedMediaRepository,
      (get) =>
        new RemovedMediaRepositoryImpl(
          get(AppDatabase),
          get(PrivateMessageReader),
          get(SecureTimeService),
          get(Guard),
        ),
    )
    services.add(
      RemovedMediaCleaner,
      (get) => new RemovedMediaCleaner(get(RemovedMediaRepository), common(get)),
    )
  },

  start(get) {
    sendUploadedMessages(common(get), (message) => get(OutboundQueue).enqueue(message))
    get(StartupTasks).addAfterFirstFrame('MessageFileTransfers', () => get(MessageFileTransfers).resume())
    get(StartupTasks).addAfterFirstFrame('RemovedMediaCleaner', () => void get(RemovedMediaCleaner).start())
  },
}
