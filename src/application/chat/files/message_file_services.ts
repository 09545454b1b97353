import type { AuthStateManager } from '@/application/account/auth_state_manager'
import type { SecureTimeService } from '@/application/device/secure_time_service'
import type { FileTransferService } from '@/application/media/file_transfer/file_transfer_service'
import type { ImageProcessingService } from '@/application/media/image_processing_service'
import type { MediaEncryptionService } from '@/application/media/media_encryption_service'
import type { MediaMessageStore } from '@/application/media/media_message_store'
import type { MediaOperationGuard } from '@/application/media/media_operation_guard'
import type { MediaPipelineReporter } from '@/application/media/media_pipeline_reporter'
import type { MediaPreparation } from '@/application/media/media_preparation'
import type { VideoProcessingService } from '@/application/media/video_processing_service'
import type { Guard } from '@/core/errors/guard'
import type { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import type { FileRepository } from '@/domain/media/file_repository'
import type { PrivateFiles } from '@/platform/files/private_files'

/** The services that the use cases for the files of messages share. */
export interface MessageFileServices {
  readonly messages: PrivateMessageRepository
  readonly descriptions: MediaMessageStore
  readonly files: PrivateFiles
  readonly encryption: MediaEncryptionService
  readonly repository: FileRepository
  readonly transfers: FileTransferService
  readonly operations: MediaOperationGuard
  readonly reporter: MediaPipelineReporter
  readonly preparation: MediaPreparation
  readonly accounts: AuthStateManager
  readonly time: SecureTimeService
  readonly guard: Guard
  /** These two services load much code, so they are created when the first picture or video needs them. */
  readonly images: () => ImageProcessingService
  readonly videos: () => VideoProcessingService
}
