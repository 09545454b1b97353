import { AccountHooks } from '@/application/account/account_hooks'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { DecryptMessageListUseCase } from '@/application/chat/encryption/decrypt_message_list_use_case'
import { EncryptMessageUseCase } from '@/application/chat/encryption/encrypt_message_use_case'
import { DownloadMessageFileUseCase } from '@/application/chat/files/download_message_file_use_case'
import type { MessageFileServices } from '@/application/chat/files/message_file_services'
import { MessageFileTransfers } from '@/application/chat/files/message_file_transfers'
import { PrepareReportMediaUseCase } from '@/application/chat/files/prepare_report_media_use_case'
import { PreviewMessageFileUseCase } from '@/application/chat/files/preview_message_file_use_case'
import { RemovedMediaCleaner } from '@/application/chat/files/removed_media_cleaner'
import { SendMediaMessageUseCase } from '@/application/chat/files/send_media_message_use_case'
import { SendUploadedMessageUseCase } from '@/application/chat/files/send_uploaded_message_use_case'
import { UnfinishedUploads } from '@/application/chat/files/unfinished_uploads'
import { UnsentRecordings } from '@/application/chat/files/unsent_recordings'
import { UploadMessageFileUseCase } from '@/application/chat/files/upload_message_file_use_case'
import { RetryPrivateMessageUseCase } from '@/application/chat/messages/retry_private_message_use_case'
import { SendPrivateMessageUseCase } from '@/application/chat/messages/send_private_message_use_case'
import { SecureTimeService } from '@/application/device/secure_time_service'
import { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import { FileTransferService } from '@/application/media/file_transfer/file_transfer_service'
import { ImageProcessingService } from '@/application/media/image_processing_service'
import { MediaEncryptionService } from '@/application/media/media_encryption_service'
import { MediaMessageStore } from '@/application/media/media_message_store'
import { MediaOperationGuard } from '@/application/media/media_operation_guard'
import { MediaPipelineReporter } from '@/application/media/media_pipeline_reporter'
import { MediaPreparation } from '@/application/media/media_preparation'
import { VideoProcessingService } from '@/application/media/video_processing_service'
import { StartupTasks } from '@/composition/start/startup_tasks'
import type { Subsystem } from '@/composition/subsystem'
import { Guard } from '@/core/errors/guard'
import { OutboundMessageRepository } from '@/domain/chat/messages/outbound_message_repository'
import { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import { NetworkAvailability } from '@/domain/device/network_availability'
import { FileRepository } from '@/domain/media/file_repository'
import { RemovedMediaRepository } from '@/domain/media/removed_media_repository'
import { UserSettingRepository } from '@/domain/settings/user_setting_repository'
import { PrivateMessageReader } from '@/infrastructure/chat/messages/private_message_reader'
import { AppDatabase } from '@/infrastructure/database/app_database'
import { RemovedMediaRepositoryImpl } from '@/infrastructure/media/removed_media_repository_impl'
import { PrivateFiles } from '@/platform/files/private_files'
import { Preferences } from '@/platform/preferences/preferences'
import type { Lookup } from '@/platform/service_locator/service_locator'

const common = (get: Lookup): MessageFileServices => ({
  messages: get(PrivateMessageRepository),
  descriptions: get(MediaMessageStore),
  files: get(PrivateFiles),
  encryption: get(MediaEncryptionService),
  repository: get(FileRepository),
  transfers: get(FileTransferService),
  operations: get(MediaOperationGuard),
  reporter: get(MediaPipelineReporter),
  preparation: get(MediaPreparation),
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
    services.addClass(UnfinishedUploads, UserSettingRepository)
    services.addClass(SendUploadedMessageUseCase, OutboundMessageRepository, DomainEventPublisher)
    services.add(
      UploadMessageFileUseCase,
      (get) =>
        new UploadMessageFileUseCase(common(get), get(UnfinishedUploads), get(SendUploadedMessageUseCase)),
    )
    services.add(DownloadMessageFileUseCase, (get) => new DownloadMessageFileUseCase(common(get)))
    services.add(
      MessageFileTransfers,
      (get) =>
        new MessageFileTransfers({
          ...common(get),
          drafts: get(OutboundMessageRepository),
          preview: get(PreviewMessageFileUseCase),
          upload: get(UploadMessageFileUseCase),
          download: get(DownloadMessageFileUseCase),
          network: get(NetworkAvailability),
          retry: get(RetryPrivateMessageUseCase),
          unfinished: get(UnfinishedUploads),
        }),
    )
    services.addClass(UnsentRecordings, Preferences, SendMediaMessageUseCase, MessageFileTransfers)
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
      (get) => new RemovedMediaCleaner(get(RemovedMediaRepository), get(UnsentRecordings), common(get)),
    )
  },

  start(get) {
    const resume = () => get(MessageFileTransfers).resume()
    get(StartupTasks).addAfterFirstFrame('MessageFileTransfers', () => {
      get(AccountHooks).accountsChanged.push(
        () => void get(Guard).runBoundary(resume, 'MessageFileTransfers'),
      )
      return resume()
    })
    get(StartupTasks).addAfterFirstFrame('RemovedMediaCleaner', () => void get(RemovedMediaCleaner).start())
  },
}
