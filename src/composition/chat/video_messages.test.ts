import { expect, it } from 'vitest'
import { DeletePrivateMessageUseCase } from '@/application/chat/messages/delete_private_message_use_case'
import { ImageProcessingService } from '@/application/media/image_processing_service'
import { MediaOperationGuard } from '@/application/media/media_operation_guard'
import {
  UnsupportedVideoFormatException,
  VideoEncodingBudgetExceededException,
  VideoProcessingService,
} from '@/application/media/video_processing_service'
import { content, folderOf, mediaPhones } from '@/composition/test/media_phone'
import { athlete, coach } from '../../../local_services/people/first_people'

type Normalize = VideoProcessingService['normalizeToMp4']

const phones = mediaPhones()
const folder = folderOf(coach, 'video')
const metadata = { width: 320, height: 180, seconds: 8.6, frameRate: 30, size: 1000, isPlayable: true }

/** The coach has picked a video, which this will do with as it is told. */
async function pickedVideo(normalizeToMp4: Normalize) {
  const hers = await phones.take(athlete)
  const mine = await phones.take(coach)
  mine.services.set(VideoProcessingService, {
    probe: async () => metadata,
    normalizeToMp4,
    async *drawFrames() {
      yield null
      yield new Blob([new Uint8Array(9)])
    },
  })
  const selection = { start: 1, end: 9.4, width: 640, height: 360 }
  const id = await mine.store(content, 'a.mp4', { type: 'video', displayName: 'beach.mov', selection })
  return { mine, hers, id }
}

it('arrives with its picture', async () => {
  const { mine, hers, id } = await pickedVideo(async ({ output, source, start, end }) => {
    expect([start, end]).toEqual([1, 9.4])
    await mine.files.write(output, (await mine.files.read(source)).subarray(0, 1000))
    return metadata
  })
  expect(await mine.upload(id)).toBeUndefined()
  const received = await hers.receive(coach, 'video')
  expect(await hers.describe(received)).toMatchObject({
    width: 320,
    duration: 9,
    size: 1000 + 60,
    blurHash: 'LK',
    thumbnailSize: 9 + 60,
    thumbnailFileId: expect.stringMatching(/./),
  })
  expect(await hers.download(received)).toBeUndefined()
  expect(await hers.open(received, `${folder}/a.mp4`)).toEqual(content.slice(0, 1000))
  expect(await hers.files.list(folderOf(coach, 'image'))).toHaveLength(1)
  expect(await mine.files.list(folder)).toEqual(['a.mp4'])
})

const lasting = (seconds: number) => async () => ({ ...metadata, seconds })

it.each<[key: string, left: string[], normalize: Normalize]>([
  ['errors.video_too_short', ['a.mp4.temp'], lasting(2.4)],
  ['errors.video_too_long', ['a.mp4.temp'], () => Promise.reject(new VideoEncodingBudgetExceededException())],
  ['errors.video_load_failed', [], () => Promise.reject(new UnsupportedVideoFormatException())],
  ['errors.unknown_error', ['a.mp4.temp'], () => Promise.reject(new Error('out of order'))],
])('is refused with %s, and leaves %j', async (key, left, normalize) => {
  const { mine, id } = await pickedVideo(normalize)
  expect(await mine.upload(id)).toBe(key)
  expect(await mine.files.list(folder)).toEqual(left)
})

it('that its user cancels is no failure, and can be sent later', async () => {
  let isHanging = true
  const { mine, id } = await pickedVideo(async ({ output, signal }) => {
    if (isHanging) await new Promise((_, cancel) => signal.addEventListener('abort', cancel))
    await mine.files.write(output, content)
    return metadata
  })
  const uploading = mine.upload(id)
  await expect.poll(() => mine.services.get(MediaOperationGuard).isRunning(id)).toBe(true)
  mine.services.get(MediaOperationGuard).cancel(id)
  expect(await uploading).toBeUndefined()
  isHanging = false
  expect(await mine.upload(id)).toBeUndefined()
  expect(await mine.files.list(folder)).toEqual(['a.mp4'])
})

it('that is removed while its picture is made leaves nothing', async () => {
  const { mine, id } = await pickedVideo(async ({ output }) => {
    await mine.files.write(output, content)
    return metadata
  })
  const removing = { localId: id, cancelSending: true }
  mine.services.get(ImageProcessingService).encodeBlurHash = async () => {
    await mine.services.get(DeletePrivateMessageUseCase).call(coach.id, removing)
    return 'LK'
  }
  await mine.upload(id)
  await expect.poll(() => mine.files.list(folder)).toEqual([])
  expect(await mine.files.list(folderOf(coach, 'image'))).toEqual([])
})
