/*
 * Runs the movement pickers and the media of a measurement without a server. The real cubits and
 * views are used, but the services handed to them are objects whose methods answer at once with
 * made-up data. `Pickers` opens the pickers on a filled and on an empty library, while `Photos`
 * shows a number of files, optionally beside a paused upload. The parts agree on ids: a file's id
 * is its place in the list, and the sample keeper reads its state back from that.
 */
import { Button, Stack } from '@mui/material'
import { NEVER } from 'rxjs'
import type { WorkoutMediaService } from '@/application/workout/media/workout_media_service'
import { ValidationFailure } from '@/core/errors/failure'
import { failed, success } from '@/core/errors/result'
import { useTranslate } from '@/core/texts/translate'
import type { WorkoutMediaUpload } from '@/domain/workout/media/workout_media_upload'
import type { WorkoutMovement } from '@/domain/workout/movements/workout_movement'
import type { WorkoutMediaAttachment } from '@/domain/workout/programs/program_tree'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useOwned } from '@/platform/state_holders/hooks'
import { MeasurementMedia } from '@/presentation/features/workout/media/measurement_media'
import { MeasurementMediaCubit } from '@/presentation/features/workout/media/measurement_media_cubit'
import { MediaUploadCubit } from '@/presentation/features/workout/media/media_upload_cubit'
import { MovementLibraryCubit } from '@/presentation/features/workout/movements/movement_library_cubit'
import { pickMovement, pickMovements } from '@/presentation/features/workout/movements/movement_picker'
import { sampleBlurHash } from '@/presentation/shared/testing/sample_services'
import type { GallerySection } from '../section'

const names = ['اسکات', 'لانگز', 'پرس پا', 'ددلیفت رومانیایی', 'Leg curl']
const movement = (name: string, id: string, movementCategoryId: string): WorkoutMovement => ({
  ...{ movementId: id, name, movementCategoryId, createdByPersonId: '', attachments: [] },
})

/** A library that accepts all changes, but does not store them. */
const sampleLibrary = (categories: readonly string[]) =>
  new MovementLibraryCubit({
    pauseUpload: async () => {},
    reconcileUploads: async () => {},
    categoryId: '',
    movements: {
      // The name of a category doubles as its id, so the names must differ. The count of 150 has
      // to match what `list` gives over its two pages.
      listCategories: async () =>
        success(categories.map((name, orderId) => ({ id: name, name, orderId, movementCount: 150 }))),
      // Pages count from 1: the first has 100 movements and the second has 50, after which `next`
      // is null and loading ends. Every category gets the same names, but the category is part of
      // the id, so ids do not clash between categories.
      list: async (_, category, page) => {
        const items = Array.from({ length: page === 1 ? 100 : 50 }, (_, index) => {
          // The place counts on across pages: the last item of page 2 has index 49, so its place
          // is 100 + 49 = 149. As 149 % 5 is 4, it is called "Leg curl 150".
          const place = (page - 1) * 100 + index
          return movement(`${names[place % names.length]} ${place + 1}`, `${category} ${place}`, category)
        })
        return success({ items, next: page === 1 ? 2 : null })
      },
      // The new movement takes its name as its id, so creating the same name twice gives the same
      // id twice.
      create: async (_, { name, movementCategoryId }) =>
        success(movement(name, name, movementCategoryId ?? '')),
      createCategory: async (_, name) => success({ id: name, name, orderId: 99, movementCount: 0 }),
      rename: async (_, id, name) => success(movement(name, id, '')),
      renameCategory: async (_, id, name) => success({ id, name, orderId: 0, movementCount: 0 }),
      delete: async () => success(),
      deleteCategory: async () => success(),
      countReferences: async () => success(0),
      setPrimaryAttachment: async (_, id) => success(movement('', id, '')),
      deleteAttachment: async (_, id) => success(movement('', id, '')),
    },
  })

function Pickers() {
  const translate = useTranslate()
  const navigator = useNavigator()
  // Each library is created once and owned by this component, so both buttons that use the filled
  // one share its state.
  const library = useOwned(() => sampleLibrary(['پا و باسن', 'سینه', 'پشت', 'سرشانه', 'بازو']))
  const empty = useOwned(() => sampleLibrary([]))
  return (
    <Stack direction="row" spacing="8px">
      <Button variant="filled" onClick={() => pickMovement(navigator, library)}>
        {translate.get('workout.movement.choose')}
      </Button>
      <Button variant="filled" onClick={() => pickMovement(navigator, empty)}>
        {translate.get('workout.movement.no_category')}
      </Button>
      <Button variant="filled" onClick={() => pickMovements(navigator, library)}>
        {translate.get('workout.ai.select_page')}
      </Button>
    </Stack>
  )
}

/**
 * The place becomes the id as text, which `inspect` turns back into a number. Only place 1 is a
 * video; the others are images.
 */
const sampleFile = (place: number) =>
  ({
    ...{ id: `${place}`, fileId: `${place}`, displayName: 'IMG_0042.jpg', blurHash: sampleBlurHash },
    ...{ fileType: place === 1 ? 'video' : 'image', width: 1024, height: 768 },
  }) as WorkoutMediaAttachment

/** Of four files, the first two are on this device, and the third one is being downloaded. */
const sampleKeeper = {
  changes: NEVER,
  findHere: async () => success(null),
  // For places 0 to 3: 0 and 1 have a path, 2 has none but is downloading at 0.4, and 3 has none
  // and is idle. The progress is filled in for all of them, so `downloading` is what tells them
  // apart.
  inspect: async (_: string, attachment: WorkoutMediaAttachment) => {
    const place = Number(attachment.id)
    const path = place < 2 ? 'picture' : null
    const common = { attachment, size: 2_400_000, failure: null, downloading: place === 2, progress: 0.4 }
    return success({ ...common, localPath: path, previewPath: path })
  },
  // Starting a download always fails with this validation failure, so the file without a path
  // stays without one.
  download: async () => failed(new ValidationFailure('workout.media.concurrent_limit')),
  cancel: async () => {},
  dispose: () => {},
  remove: async () => success(),
} as unknown as WorkoutMediaService

/**
 * With a count of 0 the list succeeds with no items, which is the "None yet" example. `NEVER`
 * emits nothing and does not complete, so the view shows just what the calls below return.
 */
function Photos({ count, hasUpload = false }: { count: number; hasUpload?: boolean }) {
  const owner = { measurementId: '', categoryId: '', athleteId: '' }
  const payload = { fileType: 'video', originalUniqueName: 'a.mp4', displayName: 'b.mp4', size: 48_000_000 }
  // The cast lets the object carry only some fields of an upload. The compiler will not report it
  // if the view starts to read another one.
  const upload = { payload, source: 'c', phase: 'paused', thumbnail: null } as WorkoutMediaUpload
  return (
    <MeasurementMedia
      accountId="2b1c5d4e-0000-4000-8000-000000000001"
      createMedia={() =>
        new MeasurementMediaCubit({
          accountId: '',
          owner,
          keeper: sampleKeeper,
          attached: NEVER,
          media: {
            list: async () =>
              success({
                items: Array.from({ length: count }, (_, at) => sampleFile(at)),
                next: null,
                totalCount: count,
              }),
            delete: async () => success(),
          },
        })
      }
      createUpload={() =>
        new MediaUploadCubit({
          accountId: '2b1c5d4e-0000-4000-8000-000000000001',
          changes: NEVER,
          // Finding an upload puts the view in its paused state; null means there is none to go on
          // with.
          find: async () => (hasUpload ? upload : null),
          begin: async () => success(),
          resume: async () => success(),
          pause: async () => {},
          discard: async () => success(),
        })
      }
      onCount={() => {}}
      onBusy={() => {}}
    />
  )
}

export const section: GallerySection = {
  title: 'Movements',
  examples: {
    'Choosing some': Pickers,
    'Photos of a measurement': () => <Photos count={4} hasUpload />,
    'None yet': () => <Photos count={0} />,
  },
}
