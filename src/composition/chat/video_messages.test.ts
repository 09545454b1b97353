import { expect, it } from 'vitest'
import { PreviewMessageFileUseCase } from '@/application/chat/files/preview_message_file_use_case'
import { DeletePrivateMessageUseCase } from '@/application/chat/messages/delete_private_message_use_case'
import { ImageProcessingService } from '@/application/media/image_processing_service'
import { MediaEncryptionService } from '@/application/media/media_encryption_service'
import {
  UnsupportedVideoFormatException,
  VideoEncodingBudgetExceededException,
  VideoProcessingService,
} from '@/application/media/video_processing_service'
import { content, folderOf, mediaPhones } from '@/composition/test/media_phone'
import { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import { athlete, coach } from '../../../local_services/people/first_people'

type Normalize = VideoProcessingService['normalizeToMp4']

const phones = mediaPhones()
const folder = folderOf(coach, 'video')
const frame = new Uint8Array(9).fill(5)
const metadata = {
  width: 320,
  height: 180,
  seconds: 8.6,
  frameRate: 30,
  size: 1000,
  isPlayable: true,
  losesSound: false,
  soundBitrate: 128_000,
}

/** Lets the coach pick a video. `normalizeToMp4` takes the place of its conversion. */
async function pickedVideo(normalizeToMp4: Normalize, displayName = 'beach.mov') {
  const hers = await phones.take(athlete)
  const mine = await phones.take(coach)
  Object.assign(mine.services.get(VideoProcessingService), {
    probe: async () => metadata,
    normalizeToMp4,
    async *drawFrames() {
      yield null
      yield new Blob([frame])
    },
  })
  const selection = { start: 1, end: 9.4, width: 640, height: 360 }
  const id = await mine.store(content, 'a.mp4', { type: 'video', displayName, selection })
  return { mine, hers, id }
}

it('a video arrives with its thumbnail', async () => {
  const { mine, hers, id } = await pickedVideo(async ({ output, source, start, end }) => {
    expect([start, end]).toEqual([1, 9.4])
    await mine.files.write(output, (await mine.files.read(source)).subarray(0, 1000))
    return metadata
  })
  expect(await mine.transfer(id)).toBeUndefined()
  const received = await hers.receive(coach, 'video')
  expect(await hers.describe(received)).toMatchObject({
    width: 320,
    duration: 9,
    size: 1000 + 60,
    blurHash: 'LK',
    thumbnailSize: 9 + 60,
    thumbnailFileId: expect.stringMatching(/./),
  })
  expect(await hers.transfer(received.id)).toBeUndefined()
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
])('refuses a video with %s, and leaves these files: %j', async (key, left, normalize) => {
  const { mine, id } = await pickedVideo(normalize)
  expect(await mine.transfer(id)).toBe(key)
  expect(await mine.files.list(folder)).toEqual(left)
})

it('a cancelled video is no failure, and can be sent later', async () => {
  let isHanging = true
  let isEncoding = false
  const { mine, id } = await pickedVideo(async ({ output, signal }) => {
    isEncoding = true
    if (isHanging) await new Promise((_, cancel) => signal.addEventListener('abort', cancel))
    await mine.files.write(output, content)
    return metadata
  })
  const uploading = mine.transfer(id)
  await expect.poll(() => isEncoding).toBe(true)
  mine.cancel(id)
  expect(await uploading).toBeUndefined()
  isHanging = false
  expect(await mine.transfer(id)).toBeUndefined()
  expect(await mine.files.list(folder)).toEqual(['a.mp4'])
})

it('a video that is deleted while its thumbnail is being made leaves no files', async () => {
  const { mine, id } = await pickedVideo(async ({ output }) => {
    await mine.files.write(output, content)
    return metadata
  })
  const removing = { localId: id, cancelSending: true }
  mine.services.get(ImageProcessingService).encodeBlurHash = async () => {
    await mine.services.get(DeletePrivateMessageUseCase).call(coach.id, removing)
    return 'LK'
  }
  await mine.transfer(id)
  await expect.poll(() => mine.files.list(folder)).toEqual([])
  expect(await mine.files.list(folderOf(coach, 'image'))).toEqual([])
})

it('the thumbnail of a video is encrypted on the disk from the moment when the video was picked', async () => {
  const { mine, id } = await pickedVideo(async ({ output }) => {
    await mine.files.write(output, content)
    return metadata
  }, 'beach.mp4')
  const openPicture = async () => {
    const message = await mine.services.get(PrivateMessageRepository).findByLocalId(id)
    const media = message && (await mine.describe(message))
    if (media?.type !== 'video') throw new Error('It has gone.')
    const path = `${folderOf(coach, 'image')}/${media.thumbnailOriginalUniqueName}`
    return mine.services.get(MediaEncryptionService).decryptToMemory(path, media.thumbnailFileKey ?? '')
  }
  await mine.services.get(PreviewMessageFileUseCase).call(id)
  expect(await openPicture()).toEqual(frame)
  expect(await mine.transfer(id)).toBeUndefined()
  expect(await openPicture()).toEqual(frame)
  expect(await mine.files.list(folderOf(coach, 'image'))).toHaveLength(1)
})

it('a video leaves no thumbnail behind if the application ends while making it, and the message is deleted', async () => {
  const { mine, id } = await pickedVideo(() => new Promise(() => {}), 'beach.mp4')
  mine.services.get(ImageProcessingService).encodeBlurHash = () => new Promise(() => {})
  void mine.transfer(id)
  await expect.poll(() => mine.files.list(folderOf(coach, 'image'))).toHaveLength(1)
  mine.end()
  const phone = await phones.take(coach, mine.device)
  await phone.services.get(DeletePrivateMessageUseCase).call(coach.id, { localId: id, cancelSending: true })
  await expect.poll(() => phone.files.list('users/files')).toEqual([])
})
