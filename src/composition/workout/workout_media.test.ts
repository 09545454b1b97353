import { describe, expect, it, vi } from 'vitest'
import { VideoProcessingService } from '@/application/media/video_processing_service'
import { WorkoutMediaService } from '@/application/workout/media/workout_media_service'
import { MovementUploads, type MovementUploadUpdate } from '@/application/workout/movements/movement_uploads'
import { MeasurementUploads } from '@/application/workout/records/measurement_uploads'
import { content, type MediaPhone, mediaPhones } from '@/composition/test/media_phone'
import { memoryDevice } from '@/composition/test/memory_device'
import { forAccount } from '@/core/context/account_context'
import { success } from '@/core/errors/result'
import { WorkoutMediaCopyStore } from '@/domain/workout/media/workout_media_copy'
import { WorkoutMovementRepository } from '@/domain/workout/movements/workout_movement_repository'
import {
  BodyMeasurementRepository,
  MeasurementMediaRepository,
} from '@/domain/workout/records/body_measurement_repository'
import { WorkspaceSelectionRepository } from '@/domain/workspace/workspace_selection_repository'
import { readCachedWorkspace } from '@/infrastructure/workspace/cached_workspace_mapper'
import { WorkoutMediaCubit } from '@/presentation/features/workout/media/workout_media_cubit'
import { MeasurementsCubit } from '@/presentation/features/workout/records/measurements_cubit'
import type { FaultOrder } from '../../../local_services/frame/faults'
import { coach } from '../../../local_services/people/first_people'
import { bodybuilding } from '../../../local_services/people/sports'
import { buildMeasurementMedia } from './measurement_media'
import { createMovementLibrary } from './movement_library'
import * as workoutMedia from './workout_media_services'
import { createMeasurementMediaService } from './workout_media_services'
import * as workout from './workout_services'

const phones = mediaPhones()
const metadata = {
  width: 320,
  height: 180,
  seconds: 8.6,
  frameRate: 30,
  size: 1_200_000,
  isPlayable: true,
  losesSound: false,
  soundBitrate: 128_000,
}
const video = new File([content], 'squat.mov', { type: 'video/quicktime' })
const image = new File([content], 'squat')
const categoryId = bodybuilding.id

/** The coach's phone, with a new movement that has no files, or with the given movement. */
async function start(device = memoryDevice(), movementId?: string) {
  const phone = await phones.take(coach, device)
  const { services } = phone
  const encode = vi.fn(async ({ output }: { output: string }) => {
    await device.files.write(output, content.subarray(0, metadata.size))
    return metadata
  })
  Object.assign(services.get(VideoProcessingService), {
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
  const ask: MediaPhone['ask'] = (work) => phone.ask(work)
  return {
    device,
    ask,
    get: services.get,
    media: services.get(WorkoutMediaService),
    copies: services.get(WorkoutMediaCopyStore),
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

const order = (method: string, path: string, answer: FaultOrder['answer'], times = 1) =>
  phones.services.faults.order({ method, path, answer, times })

it('continues the upload of a video wherever it was interrupted, and attaches it once, with its thumbnail', async () => {
  let phone = await start()
  const interruptions: Parameters<typeof order>[] = [
    ['POST', '*/Files/InitiateUpload', 'refused'],
    ['PUT', '*/parts/*', 'half'],
    ['POST', '*/Files/CompleteUpload', 'refused', 2],
    ['PUT', '*/parts/*/2', 'half'],
    ['POST', '*/Workouts/movements/*/attachments', 'lost'],
  ]
  for (const [index, interruption] of interruptions.entries()) {
    order(...interruption)
    expect(await (index === 0 ? phone.begin(video, 'video') : phone.resume())).toMatch(/^errors.network/)
    expect(await phone.find()).toMatchObject({ phase: 'failed', processed: true })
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

it('can pause the upload of a picture, and continues with the stored file', async () => {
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

it('stores a picked file before anything else, and asks for it again if it was not copied completely', async () => {
  const phone = await start()
  const write = vi.spyOn(phone.device.files, 'write').mockReturnValue(new Promise(() => {}))
  void phone.begin(image, 'image')
  await expect.poll(() => write.mock.calls.length).toBe(1)
  write.mockRestore()
  const second = await start(phone.device, phone.id)
  expect(await second.resume()).toBe('errors.media_source_missing')

  second.encode.mockReturnValue(new Promise(() => {}))
  void second.begin(video, 'video')
  await expect.poll(() => second.encode.mock.calls.length).toBe(1)
  // No file may have a temporary name, because the next start would delete it.
  expect((await second.filesLeft()).filter((name) => name.endsWith('.temp'))).toEqual([])
  expect(await (await start(phone.device, phone.id)).resume()).toBeUndefined()
})

it('deleting a movement also deletes its unfinished upload, but not if the deletion is refused', async () => {
  const phone = await start()
  phones.order('PUT', 'parts/*', { delay: 3000 })
  const uploading = phone.begin(image, 'image')
  await expect.poll(() => phones.received('PUT', '*')).toHaveLength(1)
  const library = createMovementLibrary(phone.get, { accountId: coach.id, workspace: { categoryId } })
  await library.load()
  const movement = library.state.movements?.find(({ movementId }) => movementId === phone.id)
  if (!movement) throw new Error('The movement is not listed.')
  order('DELETE', '*/Workouts/movements/*', { status: 403 })
  await library.delete(movement)
  expect(await phone.find()).toMatchObject({ phase: 'uploading' })

  await library.delete(movement)
  await uploading
  await expect.poll(phone.find).toBeNull()
  await expect.poll(phone.filesLeft).toEqual([])
  // The service does not find the movement any more. It deletes files by itself that are not attached soon.
  expect(phones.received('POST', '*/uploads/*/discard')).toMatchObject([{ status: 404 }])
})

it.each([
  ['was interrupted', '*/parts/*/2'],
  ['cannot be attached any more', null],
])('deletes an upload that %s if its movement was deleted elsewhere', async (_, interrupted) => {
  const phone = await start()
  const remove = () => phone.ask(() => phone.get(WorkoutMovementRepository).delete(categoryId, phone.id))
  if (interrupted) {
    order('PUT', interrupted, 'refused')
    await phone.begin(video, 'video')
    const library = createMovementLibrary(phone.get, { accountId: coach.id, workspace: { categoryId } })
    await library.load()
    expect(await phone.find()).toMatchObject({ phase: 'failed' })
    await remove()
    await library.load()
  } else {
    await remove()
    await phone.begin(video, 'video')
  }
  await expect.poll(phone.find).toBeNull()
  await expect.poll(phone.filesLeft).toEqual([])
  expect(phone.heard.at(-1)).toMatchObject({ upload: null, movement: null })
})

it('a discarded upload leaves nothing behind, neither here nor on the service', async () => {
  const phone = await start()
  order('PUT', '*/parts/*/2', 'refused')
  await phone.begin(video, 'video')
  expect(await phone.discard()).toBeUndefined()
  expect(phones.received('POST', '*/uploads/*/discard')).toHaveLength(2)
  expect(await phone.find()).toBeNull()
  expect(await phone.filesLeft()).toEqual([])
  expect(await phone.resume()).toBe('errors.media_source_missing')
})

it('uploads a file again if the service has discarded it, but the user continues after all', async () => {
  const phone = await start()
  order('POST', '*/attachments', 'refused')
  await phone.begin(image, 'image')
  order('POST', '*/discard', 'lost', 2)
  expect(await phone.discard()).toBe('errors.network.unanswered')
  expect(await phone.resume()).toBe('errors.validation')
  expect(await phone.resume()).toBeUndefined()
  expect(phone.heard.at(-1)).toMatchObject({ movement: { attachments: [{ displayName: 'squat' }] } })
})

it.each<[string, File, 'image' | 'video']>([
  ['errors.file_too_large', new File([new Uint8Array(100 * 1024 * 1024 + 1)], 'a.jpg'), 'image'],
  ['workout.movement.file_type_mismatch', video, 'image'],
  ['errors.file_empty', new File([], 'a.jpg'), 'image'],
])('refuses a file with %s, and leaves nothing behind', async (key, file, fileType) => {
  const phone = await start()
  expect(await phone.begin(file, fileType)).toBe(key)
  expect(await phone.find()).toBeNull()
  expect(await phone.filesLeft()).toEqual([])
})

describe('the files of a movement', () => {
  /** A coach has attached a video on one phone, and now uses another one. */
  async function attached() {
    const first = await start()
    await first.begin(video, 'video')
    const [attachment] = first.heard.at(-1)?.movement?.attachments ?? []
    if (!attachment) throw new Error('Nothing is attached.')
    const inspect = ({ ask, media }: typeof first) => ask(() => media.inspect(coach.id, attachment))
    const second = await start(undefined, first.id)
    return { first, second, attachment, inspect }
  }

  it('are stored on the phone that has sent them, and downloaded to others on request', async () => {
    const { first, second, attachment, inspect } = await attached()
    const there = { localPath: expect.any(String), previewPath: expect.any(String), failure: null }
    expect(await inspect(first)).toMatchObject(there)
    expect(phones.received('GET', '*/contents/*')).toEqual([])

    const { ask, media } = second
    expect(await ask(() => media.findHere(coach.id, attachment))).toBeNull()
    expect(await inspect(second)).toMatchObject({ ...there, localPath: null, size: metadata.size })
    expect(await ask(() => media.download(coach.id, attachment))).toBeUndefined()
    const state = await inspect(second)
    expect(state).toMatchObject(there)
    expect(await ask(() => media.findHere(coach.id, attachment))).toMatchObject(there)
    const path = typeof state === 'string' ? '' : (state.localPath ?? '')
    expect(Buffer.compare(await second.device.files.read(path), content.subarray(0, metadata.size))).toBe(0)
    expect(await ask(() => media.remove(coach.id, attachment))).toBeUndefined()
    expect(await inspect(second)).toMatchObject({ ...there, localPath: null })
  })

  it.each([
    ['goes on', null],
    ['begins anew when the file is another one', 'other'],
  ])('an interrupted download %s', async (_, eTag) => {
    const { second, attachment, inspect } = await attached()
    const { ask, media } = second
    await inspect(second)
    order('GET', '*/contents/*', 'half')
    expect(await ask(() => media.download(coach.id, attachment))).toBe('errors.network')
    const fileId = attachment.fileId
    if (eTag) await second.copies.save(null, fileId, { size: metadata.size, version: eTag, complete: false })
    expect(await ask(() => media.download(coach.id, attachment))).toBeUndefined()
    const [last] = phones.received('GET', `*/contents/${fileId}`).slice(-1)
    expect(/^bytes=0*[1-9]/.test(last?.headers?.range ?? '')).toBe(eTag === null)
  })

  it('are downloaded two at a time', async () => {
    const { second, attachment } = await attached()
    const { ask, media } = second
    phones.order('GET', 'Files/GetFileMetadata/*', { delay: 500, times: 2 })
    const files = ['a', 'b', 'c'].map((fileId) => ({ ...attachment, fileId }))
    const answers = files.map((file) => ask(() => media.download(coach.id, file)))
    expect(await answers[2]).toBe('workout.media.concurrent_limit')
    for (const { fileId } of files) void media.cancel(fileId)
    expect(await Promise.all(answers.slice(0, 2))).toEqual([undefined, undefined])
  })
})

describe('the files of a measurement', () => {
  const scope = { categoryId, athleteId: coach.id }

  async function measured() {
    const phone = await start()
    const values = { weightKg: 80 }
    const measurementId = await phone.ask(() =>
      phone.get(BodyMeasurementRepository).create(scope, new Date(), values),
    )
    if (!measurementId) throw new Error('It was not measured.')
    const uploads = phone.get(MeasurementUploads)
    return { phone, uploads, ask: phone.ask, measurement: { ...scope, measurementId } }
  }
  const picked = { file: image, fileType: 'image' } as const

  it('are attached, and shown only to those who may still see them', async () => {
    const { phone, uploads, ask, measurement } = await measured()
    expect(await ask(() => uploads.begin(coach.id, measurement, picked))).toBeUndefined()
    const media = await ask(() => phone.get(MeasurementMediaRepository).list(measurement, null))
    const [attachment] = typeof media === 'string' ? [] : media.items
    if (!attachment) throw new Error('Nothing is attached.')
    const copies = createMeasurementMediaService(phone.get, coach.id, measurement)
    const inspect = () => ask(() => copies.inspect(coach.id, attachment))
    expect(await inspect()).toMatchObject({ localPath: expect.stringContaining(coach.id) })
    order('GET', '*/attachments/*/access', { status: 403 })
    expect(await inspect()).toBe('errors.forbidden')
    phone.device.connectivity.setOnline(false)
    expect(await inspect()).toBe('workout.measurements.media.offline')
  })

  it('are listed as soon as they are attached, and gone as soon as they are deleted', async () => {
    const { phone, measurement } = await measured()
    const part = { accountId: coach.id, owner: measurement, onCount: () => {}, onBusy: () => {} }
    const { createMedia, createUpload } = buildMeasurementMedia(phone.get, part).props
    const [media, upload] = [createMedia(), createUpload()]
    await media.load()
    await upload.send(picked)
    await expect.poll(() => media.state.items).toHaveLength(1)
    expect([media.totalCount, upload.state]).toEqual([1, null])
    const shown = new WorkoutMediaCubit(coach.id, media.keeper)
    await shown.show(media.state.items)
    const asked = phones.received('GET', '*/attachments/*/access')
    for (const attachment of media.state.items) expect(await media.delete(attachment)).toEqual(success())
    expect([media.totalCount, media.state.items]).toEqual([0, []])
    expect(phones.received('GET', '*/attachments/*/access')).toEqual(asked)
  })

  it('wait instead of being attached if the user pauses them in the first moments', async () => {
    const { uploads, ask, measurement } = await measured()
    phones.services.faults.order({ method: 'GET', path: '*/attachments', delay: 500 })
    const sending = ask(() => uploads.begin(coach.id, measurement, picked))
    await expect.poll(() => phones.received('GET', '*/attachments')).toHaveLength(1)
    await uploads.pause(coach.id, measurement)
    await sending
    expect(phones.received('POST', '*/attachments')).toEqual([])
    expect(await uploads.find(coach.id, measurement)).toMatchObject({ phase: 'paused' })
    expect(await ask(() => uploads.resume(coach.id, measurement))).toBeUndefined()
    expect(phones.received('POST', '*/attachments')).toHaveLength(1)
  })

  it('are deleted from this device with their measurement, but nobody has to wait for that on a slow connection', async () => {
    const { phone, uploads, ask, measurement } = await measured()
    await ask(() => uploads.begin(coach.id, measurement, { file: video, fileType: 'video' }))
    const copies = () => phone.device.files.list(`users/workout/${coach.id}`)
    expect(await copies()).toHaveLength(2)
    const measurements = forAccount(coach.id, phone.get(BodyMeasurementRepository))
    const list = new MeasurementsCubit({ accountId: coach.id, categoryId, measurements, uploads })
    await list.load()
    phones.services.faults.order({ method: 'GET', path: '*/attachments', bytesPerSecond: 300 })
    const [one] = list.state.items
    expect(one && (await list.delete(one))).toEqual(success())
    expect(await copies()).toHaveLength(2)
    await expect.poll(copies, { timeout: 5000 }).toEqual([])
  })

  it('are discarded if their measurement was deleted elsewhere', async () => {
    const { phone, uploads, ask, measurement } = await measured()
    order('PUT', '*/parts/*/2', 'refused')
    expect(await ask(() => uploads.begin(coach.id, measurement, picked))).toBe('errors.network')
    await uploads.reconcile(coach.id, measurement, () => true)
    expect(await uploads.find(coach.id, measurement)).toMatchObject({ phase: 'failed' })

    const record = { id: measurement.measurementId, date: new Date(), values: {}, attachmentCount: 0 }
    await ask(() => phone.get(BodyMeasurementRepository).delete(scope, record))
    await uploads.reconcile(coach.id, measurement, () => true)
    expect(await uploads.find(coach.id, measurement)).toBeNull()
    expect(await phone.filesLeft()).toEqual([])
    const gone = 'workout.measurements.media.record_missing'
    expect(await ask(() => uploads.begin(coach.id, measurement, picked))).toBe(gone)
  })

  it('are discarded from all categories before a measurement is deleted', async () => {
    const { phone, uploads, ask, measurement } = await measured()
    order('PUT', '*/parts/*/2', 'refused')
    await ask(() => uploads.begin(coach.id, measurement, picked))
    const here = { ...measurement, categoryId: 'another' }
    phones.services.faults.order({ method: 'DELETE', path: '*/uploads/*', answer: { status: 204 } })
    expect(await ask(() => uploads.discardAll(coach.id, here, Promise.resolve([])))).toBeUndefined()
    expect(await uploads.find(coach.id, measurement)).toBeNull()
    expect(await phone.filesLeft()).toEqual([])
  })
})
