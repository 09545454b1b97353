import { expect, it, vi } from 'vitest'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { MessageFileTransfers } from '@/application/chat/files/message_file_transfers'
import { UnfinishedUploads } from '@/application/chat/files/unfinished_uploads'
import { RetryPrivateMessageUseCase } from '@/application/chat/messages/retry_private_message_use_case'
import { ImageProcessingService } from '@/application/media/image_processing_service'
import { Interruption } from '@/composition/test/interruption'
import { content, folderOf, type MediaPhone, mediaPhones } from '@/composition/test/media_phone'
import { memoryDevice } from '@/composition/test/memory_device'
import { UnknownFailure } from '@/core/errors/failure'
import { failed } from '@/core/errors/result'
import { OutboundMessageRepository } from '@/domain/chat/messages/outbound_message_repository'
import { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import { PrivateFileError } from '@/platform/files/private_files'
import { athlete, coach } from '../../local_services/people/first_people'

const phones = mediaPhones()
const { order } = phones
const photo = ['a.jpg', { type: 'image', displayName: 'beach.jpg' }] as const

it('encrypts a file in one attempt at a time, even if it is cancelled and retried at once', async () => {
  const [mine, hers] = [await phones.take(coach), await phones.take(athlete)]
  const id = await mine.store(content, ...photo)
  const openToWrite = mine.files.openToWrite.bind(mine.files)
  const sealing = vi.spyOn(mine.files, 'openToWrite').mockImplementationOnce(async (path, work) => {
    // Gives the second attempt enough time to overtake the first one, if it were allowed to.
    await vi.waitUntil(() => sealing.mock.calls.length > 1, { timeout: 300 }).catch(() => {})
    return openToWrite(path, work)
  })
  const cancelled = mine.transfer(id)
  await expect.poll(() => sealing.mock.calls).toHaveLength(1)
  mine.cancel(id)
  expect(await mine.transfer(id)).toBeUndefined()
  expect(await cancelled).toBeUndefined()

  const received = await hers.receive(coach, 'image')
  expect(await hers.transfer(received.id)).toBeUndefined()
  const path = `${folderOf(coach, 'image')}/a.jpg`
  expect(Buffer.compare(await hers.open(received, path), content)).toBe(0)
  const sent = await mine.services.get(PrivateMessageRepository).findByLocalId(id)
  expect(sent && Buffer.compare(await mine.open(sent, path), content)).toBe(0)
})

it('does not upload a file that is cancelled while its upload is being initiated', async () => {
  await phones.take(athlete)
  const mine = await phones.take(coach)
  const id = await mine.store(content, ...photo)
  order('POST', 'Files/InitiateUpload', { delay: 300 })
  const cancelled = mine.transfer(id)
  await expect.poll(() => phones.received('POST', '*/Files/InitiateUpload')).toHaveLength(1)
  mine.cancel(id)
  expect(await cancelled).toBeUndefined()
  expect(phones.received('PUT', '*')).toEqual([])
})

it('retries a file once if preparing it crashed the application, and after that only when the user asks', async () => {
  await phones.take(athlete)
  const device = memoryDevice()
  let prepared = 0
  const start = async () => {
    const phone = await phones.take(coach, device)
    phone.services.get(ImageProcessingService).processImage = () => {
      prepared += 1
      return new Promise(() => {})
    }
    return phone
  }
  let phone = await start()
  const id = await phone.store(content, ...photo)
  void phone.transfer(id)
  await expect.poll(() => prepared).toBe(1)
  phone.end()
  phone = await start()
  await expect.poll(() => prepared).toBe(2)
  phone.end()
  phone = await start()
  const transfers = phone.services.get(MessageFileTransfers)
  await transfers.resume()
  expect(transfers.isMoving(id)).toBe(false)
  void phone.transfer(id)
  await expect.poll(() => prepared).toBe(3)
})

it.each<[what: string, interrupt: (phone: MediaPhone) => unknown]>([
  ['a busy service', () => order('POST', 'Files/InitiateUpload', { answer: { status: 503 }, times: 3 })],
  ['a broken request', () => order('PUT', 'parts/*', { answer: 'half' })],
  [
    'a sign-out and a new sign-in',
    async ({ services }) => {
      order('PUT', 'parts/*', { delay: 200 })
      await expect.poll(() => phones.received('PUT', '*')).toHaveLength(1)
      await services.get(AuthStateManager).logoutAccount(coach.id)
    },
  ],
])('continues an upload by itself after %s', async (_, interrupt) => {
  const hers = await phones.take(athlete)
  const mine = await phones.take(coach)
  const id = await mine.store(content, ...photo)
  vi.useFakeTimers({ shouldAdvanceTime: true, toFake: ['setTimeout', 'clearTimeout'] })
  const interrupted = interrupt(mine)
  await mine.transfer(id)
  await interrupted
  const isSignedOut = !mine.services.get(AuthStateManager).captureSession(coach.id)
  if (isSignedOut) await phones.signIn(mine)
  const sent = async () => {
    await vi.advanceTimersByTimeAsync(5_000)
    return (await mine.services.get(PrivateMessageRepository).findByLocalId(id))?.status
  }
  await expect.poll(sent).toBe('sentSuccess')
  vi.useRealTimers()
  await hers.receive(coach, 'image')
})

it('sends a file after a restart, if the application ended right after the message was stored or retried', async () => {
  await phones.take(athlete)
  let mine = await phones.take(coach)
  const id = await mine.store(content, ...photo)
  const status = async () => (await mine.services.get(PrivateMessageRepository).findByLocalId(id))?.status
  mine.end()
  const refusal = { status: 409, body: { reason: 'push_failed' } }
  phones.services.faults.order({ method: 'PUSH', path: 'send.message', answer: refusal })
  mine = await phones.take(coach, mine.device)
  await expect.poll(status).toBe('failed')
  await mine.services.get(RetryPrivateMessageUseCase).call(coach.id, { localId: id })
  expect(await status()).toBe('sending')
  mine.end()
  mine = await phones.take(coach, mine.device)
  await expect.poll(status).toBe('sentSuccess')
})

it('stops a download when the disk is full, and starts it again when the user asks', async () => {
  const [mine, hers] = [await phones.take(coach), await phones.take(athlete)]
  await mine.transfer(await mine.store(content, ...photo))
  const { id } = await hers.receive(coach, 'image')
  vi.useFakeTimers({ shouldAdvanceTime: true, toFake: ['setTimeout', 'clearTimeout'] })
  const full = new PrivateFileError('no_space', 'full')
  const writing = vi.spyOn(hers.files, 'writeAt').mockRejectedValue(full)
  expect(await hers.transfer(id)).toBe('errors.storage_full')
  const attempts = writing.mock.calls.length
  await vi.advanceTimersByTimeAsync(3_600_000)
  expect(writing).toHaveBeenCalledTimes(attempts)
  vi.useRealTimers()
  writing.mockRestore()
  expect(await hers.transfer(id)).toBeUndefined()
})

it('marks a message as failed and does not retry it, if its source file is missing', async () => {
  const phone = await phones.take(coach)
  const id = await phone.store(content, ...photo)
  await phone.files.delete(`${folderOf(coach, 'image')}/a.jpg.temp`)
  expect(await phone.transfer(id)).toBe('errors.media_source_missing')
  expect(await phone.services.get(PrivateMessageRepository).findByLocalId(id)).toMatchObject({
    status: 'failed',
  })
  expect(await phone.services.get(UnfinishedUploads).getAll()).toEqual([])
})

it('marks a message as failed after a restart, if the application ended while it was giving up on the file', async () => {
  let phone = await phones.take(coach)
  const id = await phone.store(content, ...photo)
  await phone.files.delete(`${folderOf(coach, 'image')}/a.jpg.temp`)
  const status = async () => (await phone.services.get(PrivateMessageRepository).findByLocalId(id))?.status
  const end = new Interruption(1, 'killed')
    .watch(phone.services.get(UnfinishedUploads), 'delete')
    .watch(phone.services.get(OutboundMessageRepository), 'transitionOutboundDraft')
  await Promise.race([phone.transfer(id), end.isKilled])
  phone.end()
  phone = await phones.take(coach, phone.device)
  await expect.poll(status).toBe('failed')
})

it('gives up on a file after a few failed attempts to prepare it', async () => {
  vi.useFakeTimers({ shouldAdvanceTime: true, toFake: ['setTimeout', 'clearTimeout'] })
  const phone = await phones.take(coach)
  const id = await phone.store(content, ...photo)
  const preparing = vi.fn(async () => failed(new UnknownFailure()))
  phone.services.get(ImageProcessingService).processImage = preparing
  await phone.transfer(id)
  const status = async () => {
    await vi.advanceTimersByTimeAsync(60_000)
    return (await phone.services.get(PrivateMessageRepository).findByLocalId(id))?.status
  }
  await expect.poll(status).toBe('failed')
  expect(preparing.mock.calls.length).toBeLessThan(10)
  vi.useRealTimers()
})
