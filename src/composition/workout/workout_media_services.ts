import { FileTransferService } from '@/application/media/file_transfer/file_transfer_service'
import { ImageProcessingService } from '@/application/media/image_processing_service'
import { MediaOperationGuard } from '@/application/media/media_operation_guard'
import { MediaPreparation } from '@/application/media/media_preparation'
import { WorkoutMediaUploads } from '@/application/workout/media/workout_media_uploads'
import { MovementUploads } from '@/application/workout/movements/movement_uploads'
import { Guard } from '@/core/errors/guard'
import { WorkoutMovementUploadStore } from '@/domain/workout/media/movement_upload'
import { WorkoutMovementRepository } from '@/domain/workout/movements/workout_movement_repository'
import { WorkoutMediaDao } from '@/infrastructure/workout/media/workout_media_dao'
import { WorkoutMovementUploadStoreImpl } from '@/infrastructure/workout/media/workout_movement_upload_store_impl'
import { WorkoutLibraryScope } from '@/infrastructure/workout/programs/workout_library_scope'
import { PrivateFiles } from '@/platform/files/private_files'
import type { ServiceLocator } from '@/platform/service_locator/service_locator'

/** Pictures and videos of movements and measurements. */
export function register(services: ServiceLocator): void {
  services.add(
    WorkoutMediaUploads,
    (get) =>
      new WorkoutMediaUploads({
        files: get(PrivateFiles),
        preparation: get(MediaPreparation),
        images: () => get(ImageProcessingService),
        transfers: get(FileTransferService),
        operations: new MediaOperationGuard(),
        guard: get(Guard),
      }),
  )
  services.add(
    WorkoutMovementUploadStore,
    (get) => new WorkoutMovementUploadStoreImpl(get(WorkoutMediaDao), get(WorkoutLibraryScope)),
  )
  services.addClass(
    MovementUploads,
    WorkoutMediaUploads,
    WorkoutMovementUploadStore,
    WorkoutMovementRepository,
  )
}
