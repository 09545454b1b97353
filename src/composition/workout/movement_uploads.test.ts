import { expect, it, vi } from 'vitest'
import { VideoProcessingService } from '@/application/media/video_processing_service'
import { MovementUploads, type MovementUploadUpdate } from '@/application/workout/movements/movement_uploads'
import { content, mediaPhones } from '@/composition/test/media_phone'
import { memoryDevice } from '@/composition/test/memory_device'
import { ValidationFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import type { NewMediaAttachment, WorkoutMovement } from '@/domain/workout/movements/workout_movement'
import { WorkoutMovementRepository } from '@/domain/workout/movements/workout_movement_repository'
import { AppDatabase } from '@/infrastructure/database/app_database'
import { WorkoutMediaDao } from '@/infrastructure/workout/media/workout_media_dao'
import { WorkoutLibraryScope } from '@/infrastructure/workout/programs/workout_library_scope'
import { coach } from '../../../local_services/people/first_people'
import { register } from './workout_media_services'

const phones = mediaPhones()
const metadata = { width: 320, height: 180, seconds: 8.6, frameRate: 30, size: 1_200_000, isPlayable: true }
const movement: WorkoutMovement = {
  movementId: 'squat',
  name: 'Squat',
  createdByPersonId: coach.id,
  movementCategoryId: 'legs',
  attachments: [],
}
const video = new File([content], 'squat.mov', { type: 'video/quicktime' })
const image = new File([content], 'squat')

/** The fitness service, as far as uploads see it. */
function movementService() {
  const attached: NewMediaAttachment[] = []
  const discarded: string[] = []
  const has = (fileId: string) => attached.some((file) => file.fileId === fileId)
  const refusal = failed(ValidationFailure.fromCode('workout.movement.already_attached'))
  return {
    attached,
    discarded,
    addAttachment: async (_category: string, _movement: string, file: NewMediaAttachment) => {
      if (has(file.fileId)) return refusal
      attached.push(file)
      return success(movement)
    },
    discardUpload: async (_movement: string, fileId: string) => {
      if (has(fileId)) return refusal
      discarded.push(fileId)
      return success()
    },
  }
}

async function start(service = movementService(), device = memoryDevice()) {
  const { services } = await phones.take(coach, device)
  const encode = vi.fn(async ({ output }: { output: string }) => {
    await device.files.write(output, content.subarray(0, metadata.size))
    return metadata
  })
  services.set(VideoProcessingService, {
    probe: async () => metadata,
    normalizeToMp4: encode,
    async *drawFrames() {
      yield new Blob([content.subarray(0, 9)])
    },
  })
  services.set(WorkoutMovementRepository, service as unknown as WorkoutMovementRepository)
  services.addClass(WorkoutMediaDao, AppDatabase)
  const workspace = { categoryId: 'c1', groupId: 'g1' }
  services.set(WorkoutLibraryScope, new WorkoutLibraryScope({ getCachedWorkspaces: () => [workspace] }))
  register(services)
  const uploads = services.get(MovementUploads)
  const heard: MovementUploadUpdate[] = []
  uploads.changes.subscribe((update) => heard.push(update))
  const keyOf = async (answer: Promise<Result<void>>) => {
    const result = await answer
    return result.ok ? undefined : result.failure.messageKey
  }
  return {
    heard,
    encode,
    begin: (file: File, fileType: 'image' | 'video') => {
      const place = { categoryId: 'c1', movementId: 'squat', primary: true }
      return keyOf(uploads.begin(coach.id, { ...place, picked: { file, fileType } }))
    },
    pause: () => uploads.pause(coach.id, 'squat'),
    resume: () => keyOf(uploads.resume(coach.id, 'squat')),
    discard: () => keyOf(uploads.discard(coach.id, 'squat')),
    find: () => uploads.find(coach.id, 'squat'),
    filesLeft: async () => [
      ...(await device.files.list(`users/files/video/${coach.id}`)),
      ...(await device.files.list(`users/files/image/${coach.id}`)),
    ],
  }
}

it('a video goes on where it was, whatever interrupts it, and is attached with its picture once', async () => {
  const service = movementService()
  const device = memoryDevice()
  const interruptions: [string, string, 'refused' | 'half' | 'lost'][] = [
    ['POST', 'Files/InitiateUpload', 'refused'],
    ['PUT', 'parts/*', 'half'],
    ['POST', 'Files/CompleteUpload', 'lost'],
    ['PUT', 'parts/*/2', 'half'],
  ]
  for (const [index, [method, path, answer]] of interruptions.entries()) {
    phones.order(method, path, { answer })
    const phone = await start(service, device)
    expect(await (index === 0 ? phone.begin(video, 'video') : phone.resume())).toBe('errors.network')
    expect(await phone.find()).toMatchObject({ phase: 'failed', error: 'errors.network', processed: true })
    expect(phone.encode).toHaveBeenCalledTimes(index === 0 ? 1 : 0)
  }
  const add = service.addAttachment
  service.addAttachment = async (...file) => {
    await add(...file)
    throw new Error('killed')
  }
  let phone = await start(service, device)
  expect(await phone.resume()).toBe('workout.media.upload_failed')
  service.addAttachment = add
  phone = await start(service, device)
  expect(await phone.resume()).toBeUndefined()

  expect(phones.received('POST', '*/Files/InitiateUpload')).toHaveLength(3)
  expect(service.attached).toMatchObject([
    {
      fileType: 'video',
      displayName: 'squat.mov',
      mimeType: 'video/mp4',
      isPrimary: true,
      width: 320,
      blurHash: 'LK',
      thumbnailSize: 9,
    },
  ])
  expect(phone.heard.at(-1)).toMatchObject({ upload: null })
  expect(await phone.find()).toBeNull()
  expect(await phone.filesLeft()).toEqual([])
})

it('a picture can be paused, and goes on with the stored file', async () => {
  const phone = await start()
  phones.order('PUT', 'parts/*', { delay: 3000 })
  const uploading = phone.begin(image, 'image')
  await expect.poll(() => phones.received('PUT', '*')).toHaveLength(1)
  expect(await phone.begin(video, 'video')).toBe('workout.media.upload_pending')
  expect(await phone.discard()).toBe('workout.media.upload_pending')
  expect(await phone.find()).toMatchObject({ phase: 'uploading' })
  phone.pause()
  expect(await uploading).toBeUndefined()
  expect(await phone.find()).toMatchObject({ phase: 'paused', error: 'workout.media.paused' })
  expect(await phone.begin(video, 'video')).toBeUndefined()
  expect(phone.heard.at(-1)).toEqual({
    accountId: coach.id,
    movementId: 'squat',
    upload: null,
    progress: null,
    movement,
  })
  expect(phones.received('POST', '*/Files/InitiateUpload')).toHaveLength(1)
})

it('a discarded upload leaves nothing, here and on the service', async () => {
  const service = movementService()
  const phone = await start(service)
  phones.order('PUT', 'parts/*/2', { answer: 'refused' })
  await phone.begin(video, 'video')
  expect(await phone.discard()).toBeUndefined()
  expect(service.discarded).toHaveLength(2)
  expect(await phone.find()).toBeNull()
  expect(await phone.filesLeft()).toEqual([])
  expect(await phone.resume()).toBe('errors.media_source_missing')
})

it.each<[string, File, 'image' | 'video']>([
  ['errors.file_too_large', new File([new Uint8Array(100 * 1024 * 1024 + 1)], 'a.jpg'), 'image'],
  ['workout.movement.file_type_mismatch', video, 'image'],
  ['errors.file_empty', new File([], 'a.jpg'), 'image'],
])('a file is refused with %s, and leaves nothing', async (key, file, fileType) => {
  const phone = await start()
  expect(await phone.begin(file, fileType)).toBe(key)
  expect(await phone.find()).toBeNull()
  expect(await phone.filesLeft()).toEqual([])
})
