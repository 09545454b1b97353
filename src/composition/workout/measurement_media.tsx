import { filter } from 'rxjs'
import { MeasurementUploads } from '@/application/workout/records/measurement_uploads'
import { forAccount } from '@/core/context/account_context'
import type { MeasurementOwner } from '@/domain/workout/records/body_measurement'
import { MeasurementMediaRepository } from '@/domain/workout/records/body_measurement_repository'
import type { Lookup } from '@/platform/service_locator/service_locator'
import {
  MeasurementMedia,
  type MeasurementMediaProps,
} from '@/presentation/features/workout/media/measurement_media'
import { MeasurementMediaCubit } from '@/presentation/features/workout/media/measurement_media_cubit'
import { MediaUploadCubit } from '@/presentation/features/workout/media/media_upload_cubit'
import { createMeasurementMediaService } from './workout_media_services'

interface MeasurementMediaPart extends Pick<MeasurementMediaProps, 'accountId' | 'onCount' | 'onBusy'> {
  owner: MeasurementOwner
}

/** Only for pages that load `workout_services` and `workout_media_services`. */
export function buildMeasurementMedia(get: Lookup, { owner, ...part }: MeasurementMediaPart) {
  const { accountId } = part
  const uploads = get(MeasurementUploads)
  const changes = uploads.changes.pipe(
    filter(({ accountId: sender, owner: { measurementId, categoryId, athleteId } }) => {
      const isSame = measurementId === owner.measurementId && athleteId === owner.athleteId
      return isSame && sender === accountId && categoryId === owner.categoryId
    }),
  )
  const createMedia = () =>
    new MeasurementMediaCubit({
      accountId,
      owner,
      media: forAccount(accountId, get(MeasurementMediaRepository)),
      keeper: createMeasurementMediaService(get, accountId, owner),
      attached: changes.pipe(filter(({ upload }) => upload === null)),
    })
  const createUpload = () =>
    new MediaUploadCubit({
      accountId,
      changes,
      find: () => uploads.find(accountId, owner),
      begin: (picked) => uploads.begin(accountId, owner, picked),
      resume: () => uploads.resume(accountId, owner),
      pause: () => uploads.pause(accountId, owner),
      discard: () => uploads.discard(accountId, owner),
      endsWithView: true,
    })
  return (
    <MeasurementMedia
      key={owner.measurementId}
      createMedia={createMedia}
      createUpload={createUpload}
      {...part}
    />
  )
}
