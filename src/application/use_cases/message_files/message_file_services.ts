/*
 * Declares the services that code for the files of messages receives as one object, so that a need
 * they share is added in one place. It is a type alone: nothing is created or checked here, and
 * whoever builds the object has to supply each field. Most fields are finished services, while
 * images and videos are functions that must be called to get one.
 */
import type { AuthStateManager } from '@/application/abstractions/auth_state_manager'
import type { ImageProcessingService } from '@/application/abstractions/image_processing_service'
import type { MediaEncryptionService } from '@/application/abstractions/media_encryption_service'
import type { SecureTimeService } from '@/application/abstractions/secure_time_service'
import type { VideoProcessingService } from '@/application/abstractions/video_processing_service'
import type { FileTransferService } from '@/application/services/file_transfer/file_transfer_service'
import type { MediaMessageStore } from '@/application/services/media/media_message_store'
import type { MediaOperationGuard } from '@/application/services/media/media_operation_guard'
import type { MediaPipelineReporter } from '@/application/services/media/media_pipeline_reporter'
import type { Guard } from '@/core/errors/guard'
import type { FileRepository } from '@/domain/repositories/file_repository'
import type { PrivateMessageRepository } from '@/domain/repositories/private_message_repository'
import type { PrivateFiles } from '@/platform/files/private_files'

/** What all have in common that have to do with the files of messages. */
export interface MessageFileServices {
  readonly messages: PrivateMessageRepository
  readonly descriptions: MediaMessageStore
  readonly files: PrivateFiles
  readonly encryption: MediaEncryptionService
  readonly repository: FileRepository
  readonly transfers: FileTransferService
  readonly operations: MediaOperationGuard
  readonly reporter: MediaPipelineReporter
  readonly accounts: AuthStateManager
  readonly time: SecureTimeService
  readonly guard: Guard
  /** These two bring much code, so they are made when the first picture or video needs them. */
  readonly images: () => ImageProcessingService
  /**
   * The type does not promise that a second call gives the same service; that is up to the
   * function which is put here.
   */
  readonly videos: () => VideoProcessingService
}
