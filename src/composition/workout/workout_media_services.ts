import { FileAccessTokenResolver } from '@/application/media/file_transfer/file_access_token_resolver'
import { FileTransferService } from '@/application/media/file_transfer/file_transfer_service'
import { ImageProcessingService } from '@/application/media/image_processing_service'
import { MediaOperationGuard } from '@/application/media/media_operation_guard'
import { MediaPipelineReporter } from '@/application/media/media_pipeline_reporter'
import { MediaPreparation } from '@/application/media/media_preparation'
import { VideoProcessingService } from '@/application/media/video_processing_service'
import {
  WorkoutMediaService,
  type WorkoutMediaServices,
} from '@/application/workout/media/workout_media_service'
import { WorkoutMediaUploads } from '@/application/workout/media/workout_media_uploads'
import { MovementUploads } from '@/application/workout/movements/movement_uploads'
import { MeasurementUploads } from '@/application/workout/records/measurement_uploads'
import { Guard } from '@/core/errors/guard'
import { object, parseJson, text } from '@/core/json/json_reader'
import { NetworkAvailability } from '@/domain/device/network_availability'
import { MeasurementUploadStore } from '@/domain/workout/media/measurement_upload'
import { WorkoutMovementUploadStore } from '@/domain/workout/media/movement_upload'
import { WorkoutMediaCopyStore } from '@/domain/workout/media/workout_media_copy'
import { WorkoutMovementRepository } from '@/domain/workout/movements/workout_movement_repository'
import type { MeasurementOwner } from '@/domain/workout/records/body_measurement'
import { MeasurementMediaRepository } from '@/domain/workout/records/body_measurement_repository'
import { MeasurementUploadStoreImpl } from '@/infrastructure/workout/media/measurement_upload_store_impl'
import { WorkoutMediaCopyStoreImpl } from '@/infrastructure/workout/media/workout_media_copy_store_impl'
import { WorkoutMediaDao } from '@/infrastructure/workout/media/workout_media_dao'
import { WorkoutMovementUploadStoreImpl } from '@/infrastructure/workout/media/workout_movement_upload_store_impl'
import { WorkoutDocumentDao } from '@/infrastructure/workout/offline/workout_document_dao'
import { WorkoutLibraryScope } from '@/infrastructure/workout/programs/workout_library_scope'
import { PrivateFiles } from '@/platform/files/private_files'
import type { Lookup, ServiceLocator } from '@/platform/service_locator/service_locator'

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
    WorkoutMediaService,
    Guard,
  )
  services.add(MeasurementUploadStore, (get) => new MeasurementUploadStoreImpl(get(WorkoutDocumentDao)))
  services.add(
    MeasurementUploads,
    (get) =>
      new MeasurementUploads({
        uploads: get(WorkoutMediaUploads),
        store: get(MeasurementUploadStore),
        media: get(MeasurementMediaRepository),
        copiesOf: (accountId, owner) => createMeasurementMediaService(get, accountId, owner),
        guard: get(Guard),
      }),
  )
  services.add(WorkoutMediaCopyStore, (get) => new WorkoutMediaCopyStoreImpl(get(WorkoutMediaDao)))
  services.add(WorkoutMediaService, (get) => {
    const scope = { requestSource: 'workoutMovement', ownerId: null, accessIdOf: (id: string) => id } as const
    return new WorkoutMediaService(scope, mediaServices(get))
  })
}

export function start(get: Lookup): void {
  get(FileAccessTokenResolver).register('workoutMovement', ({ accessAttachmentId, id }) =>
    get(WorkoutMovementRepository).getAccessToken(accessAttachmentId ?? id),
  )
  get(FileAccessTokenResolver).register('bodyMeasurement', async ({ accessAttachmentId = '' }) => {
    const { owner, attachmentId } = parseJson(accessAttachmentId, readAccess)
    return get(MeasurementMediaRepository).getAccessToken(owner, attachmentId)
  })
}

/** Creates the service for the files of one measurement. Its `dispose` cancels the downloads that are still running. */
export function createMeasurementMediaService(
  get: Lookup,
  accountId: string,
  owner: MeasurementOwner,
): WorkoutMediaService {
  const accessIdOf = (attachmentId: string) => JSON.stringify({ ...owner, attachmentId })
  const scope = { requestSource: 'bodyMeasurement', ownerId: accountId, accessIdOf } as const
  return new WorkoutMediaService(scope, mediaServices(get))
}

const readAccess = object((field) => ({
  owner: {
    measurementId: field('measurementId', text),
    categoryId: field('categoryId', text),
    athleteId: field('athleteId', text),
  },
  attachmentId: field('attachmentId', text),
}))

const mediaServices = (get: Lookup): WorkoutMediaServices => ({
  copies: get(WorkoutMediaCopyStore),
  transfers: get(FileTransferService),
  preparation: get(MediaPreparation),
  images: () => get(ImageProcessingService),
  videos: () => get(VideoProcessingService),
  reporter: get(MediaPipelineReporter),
  files: get(PrivateFiles),
  network: get(NetworkAvailability),
  guard: get(Guard),
})
