import { expect, it, vi } from 'vitest'
import { VideoProcessingService } from '@/application/media/video_processing_service'
import { MovementUploads, type MovementUploadUpdate } from '@/application/workout/movements/movement_uploads'
import { content, mediaPhones } from '@/composition/test/media_phone'
import { memoryDevice } from '@/composition/test/memory_device'
import type { Result } from '@/core/errors/result'
import { WorkoutMovementRepository } from '@/domain/workout/movements/workout_movement_repository'
import { WorkspaceSelectionRepository } from '@/domain/workspace/workspace_selection_repository'
import { readCachedWorkspace } from '@/infrastructure/workspace/cached_workspace_mapper'
import type { FaultOrder } from '../../../local_services/frame/faults'
import { coach } from '../../../local_services/people/first_people'
import { bodybuilding } from '../../../local_services/people/sports'
import * as workoutMedia from './workout_media_services'
import * as workout from './workout_services'

const phones = mediaPhones()
const metadata = { width: 320, height: 180, seconds: 8.6, frameRate: 30, size: 1_200_000, isPlayable: true }
const video = new File([content], 'squat.mov', { type: 'video/quicktime' })
const image = new File([content], 'squat')
const categoryId = bodybuilding.id

/** The coach's phone, and a movement without files. */
async function start(device = memoryDevice(), movementId?: string) {
  const phone = await phones.take(coach, device)
  const { services } = phone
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
  await services.begin([workout, workoutMedia])
  const workspace = readCachedWorkspace({ categoryId, groupId: bodybuilding.group.id })
  await services.get(WorkspaceSelectionRepository).setCachedWorkspaces(coach.id, [workspace])

  const create = () =>
    services.get(WorkoutMovementRepository).create(categoryId, { name: 'Squat', movementCategoryId: null })
  const created = movementId ? null : await phone.ask(create)
  const id = movementId ?? (typeof created === 'object' ? created?.movementId : null) ?? ''
  const uploads = services.get(MovementUploads)
  const heard: MovementUploadUpdate[] = []
  uploads.changes.subscribe((update) => heard.push(update))
  const ask = (work: () => Promise<Result<void>>) => phone.ask(work)
  return {
    device,
    id,
    heard,
    encode,
    begin: (file: File, fileType: 'image' | 'video') =>
      ask(() =>
        uploads.begin(coach.id, { categoryId, movementId: id, primary: true, picked: { file, fileType } }),
      ),
    pause: () => uploads.pause(coach.id, id),
    resume: () => ask(() => uploads.resume(coach.id, id)),
    discard: () => ask(() => uploads.discard(coach.id, id)),
    find: () => uploads.find(coach.id, id),
    filesLeft: async () => {
      const folders = ['video', 'image'].map((type) => device.files.list(`users/files/${type}/${coach.id}`))
      return (await Promise.all(folders)).flat()
    },
  }
}

const order = (method: string, path: string, answer: FaultOrder['answer']) =>
  phones.services.faults.order({ method, path, answer })

it('a video goes on where it was, whatever interrupts it, and is attached with its picture once', async () => {
  let phone = await start()
  const interruptions: Parameters<typeof order>[] = [
    ['POST', '*/Files/InitiateUpload', 'refused'],
    ['PUT', '*/parts/*', 'half'],
    ['POST', '*/Files/CompleteUpload', 'lost'],
    ['PUT', '*/parts/*/2', 'half'],
    ['POST', '*/Workouts/movements/*/attachments', 'lost'],
  ]
  for (const [index, interruption] of interruptions.entries()) {
    order(...interruption)
    expect(await (index === 0 ? phone.begin(video, 'video') : phone.resume())).toBe('errors.network')
    expect(await phone.find()).toMatchObject({ phase: 'failed', error: 'errors.network', processed: true })
    expect(phone.encode).toHaveBeenCalledTimes(index === 0 ? 1 : 0)
    phone = await start(phone.device, phone.id)
  }
  expect(await phone.resume()).toBeUndefined()
  expect(phones.received('POST', '*/Files/InitiateUpload')).toHaveLength(3)
  const attachment = {
    fileType: 'video',
    displayName: 'squat.mov',
    mimeType: 'video/mp4',
    isPrimary: true,
    width: 320,
    blurHash: 'LK',
    thumbnailSize: 9,
  }
  expect(phone.heard.at(-1)).toMatchObject({ upload: null, movement: { attachments: [attachment] } })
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

  order('POST', '*/attachments', { status: 409, body: { code: 'workout.movement.already_attached' } })
  expect(await phone.begin(video, 'video')).toBeUndefined()
  expect(phone.encode).not.toHaveBeenCalled()
  expect(phone.heard.at(-1)).toMatchObject({ upload: null, movement: null })
})

it('a discarded upload leaves nothing, here and on the service', async () => {
  const phone = await start()
  order('PUT', '*/parts/*/2', 'refused')
  await phone.begin(video, 'video')
  expect(await phone.discard()).toBeUndefined()
  expect(phones.received('POST', '*/uploads/*/discard')).toHaveLength(2)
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
