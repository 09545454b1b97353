import { describe, expect, it, vi } from 'vitest'
import { PrepareReportMediaUseCase } from '@/application/chat/files/prepare_report_media_use_case'
import { SendUploadedMessageUseCase } from '@/application/chat/files/send_uploaded_message_use_case'
import { SendPrivateMessageSeenUseCase } from '@/application/chat/messages/send_private_message_seen_use_case'
import { SendPrivateMessageUseCase } from '@/application/chat/messages/send_private_message_use_case'
import { ImageProcessingService } from '@/application/media/image_processing_service'
import { MediaMessageStore } from '@/application/media/media_message_store'
import { MediaOperationGuard } from '@/application/media/media_operation_guard'
import { createProfileMediaCubit } from '@/composition/profile/profile_holders'
import { content, folderOf, type MediaPhone, mediaPhones } from '@/composition/test/media_phone'
import { memoryDevice } from '@/composition/test/memory_device'
import { OutboundMessageRepository } from '@/domain/chat/messages/outbound_message_repository'
import { plainPayload } from '@/domain/chat/messages/payload_message'
import { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import { PrivateFileError } from '@/platform/files/private_files'
import { athlete, coach } from '../../../local_services/people/first_people'

const phones = mediaPhones()
const { order } = phones

describe('a file in a message', () => {
  it('arrives encrypted on the other phone', async () => {
    const [mine, hers] = [await phones.take(coach), await phones.take(athlete)]
    expect(await mine.transfer(await mine.store(content))).toBeUndefined()
    const received = await hers.receive(coach, 'voice')
    expect(await hers.transfer(received.id)).toBeUndefined()
    const path = `${folderOf(coach, 'voice')}/a.aac`
    expect(await hers.files.size(path)).toBe(32 + content.length + 2 * 28)
    expect(Buffer.compare(await hers.open(received, path), content)).toBe(0)
    const report = await hers.services.get(PrepareReportMediaUseCase).call(received, () => true)
    expect(report).toMatchObject({ value: { mimeType: 'audio/aac', bytes: { length: content.length } } })
  })

  it('is prepared, encrypted and registered only once, whatever interrupts it', async () => {
    const hers = await phones.take(athlete)
    const device = memoryDevice()
    let mine = await phones.take(coach, device)
    const id = await mine.store(content, 'a.jpg', { type: 'image', displayName: 'beach.jpg' })

    const full = new PrivateFileError('no_space', 'full')
    const interruptions = [
      () => vi.spyOn(device.files, 'write').mockRejectedValueOnce(full),
      () => vi.spyOn(device.files, 'openToWrite').mockRejectedValueOnce(full),
      // The key is stored already, but the encrypted file has not yet replaced the plain one.
      () => vi.spyOn(device.files, 'rename').mockRejectedValueOnce(new Error('killed')),
      () => order('POST', 'Files/InitiateUpload', { answer: 'refused' }),
      () => order('PUT', 'parts/*', { answer: 'half' }),
      () => order('POST', 'Files/CompleteUpload', { answer: 'refused', times: 2 }),
    ]
    const answers = []
    for (const interrupt of interruptions) {
      interrupt()
      answers.push(await mine.transfer(id))
      mine.end()
      mine = await phones.take(coach, device)
    }
    const [storage, unknown, network] = ['errors.storage_full', 'errors.unknown_error', 'errors.network']
    expect(answers).toEqual([storage, storage, unknown, network, network, 'errors.network.unanswered'])
    expect(await mine.transfer(id)).toBeUndefined()

    const received = await hers.receive(coach, 'image')
    expect(await hers.transfer(received.id)).toBeUndefined()
    expect(Buffer.compare(await hers.open(received, `${folderOf(coach, 'image')}/a.jpg`), content)).toBe(0)
    expect(phones.received('POST', '*/Files/InitiateUpload')).toHaveLength(2)
    expect(await device.files.list(folderOf(coach, 'image'))).toEqual(['a.jpg'])
  })

  it('is followed by its message, even after a restart or a lost request', async () => {
    const hers = await phones.take(athlete)
    const mine = await phones.take(coach)
    const first = await mine.store(content)
    // Disconnects from the chat service, while the file service can still be reached.
    mine.end()
    expect(await mine.transfer(first)).toBeUndefined()
    phones.services.faults.order({ method: 'PUSH', path: 'send.message', answer: 'refused' })
    const restarted = await phones.take(coach, mine.device)
    await hers.receive(coach, 'voice')
    const stored = await restarted.services.get(PrivateMessageRepository).findByLocalId(first)
    expect(stored?.status).not.toBe('failed')
  })

  it.each<[what: string, file: Uint8Array | null, key: string]>([
    ['empty', new Uint8Array(), 'errors.file_empty'],
    ['larger than allowed', new Uint8Array(100 * 1024 * 1024 + 1), 'errors.file_too_large'],
    ['gone', null, 'errors.media_source_missing'],
  ])('that is %s is refused, and leaves nothing behind', async (_, file, key) => {
    const mine = await phones.take(coach)
    expect(await mine.pickAndSend(file)).toBe(key)
    expect(await mine.files.list('users/files/voice')).toEqual([])
    expect(await mine.device.database.all('SELECT * FROM private_messages')).toEqual([])
  })

  it.each(['../../../profile/a.jpg', 'a.jpg.temp', 'C:\\a.jpg'])(
    'is never written to the disk if its sender has named it "%s"',
    async (originalUniqueName) => {
      const [mine, hers] = [await phones.take(coach), await phones.take(athlete)]
      const file = { originalUniqueName, displayName: 'a', fileId: 'f1', size: 9, mimeType: 'image/jpeg' }
      const payload = {
        ...plainPayload(JSON.stringify({ ...file, blurHash: '' })),
        encryptionType: 'e2ee',
      } as const
      const params = { receiverId: athlete.id, payload, type: 'image' } as const
      const sent = await mine.services.get(SendPrivateMessageUseCase).call(coach.id, params)
      if (sent.ok) await mine.services.get(SendUploadedMessageUseCase).call(coach.id, sent.value.id ?? 0)
      const received = await hers.receive(coach, 'image')
      expect(await hers.transfer(received.id)).toBe('errors.file_damaged')
      expect(await hers.files.list('users')).toEqual([])
      const page = createProfileMediaCubit(hers.services.get, coach.id)
      await page.load('image')
      expect([...page.files.state]).toEqual([[received.id, null]])
    },
  )
})

it('deletes a received picture that would take up too much memory when decoded', async () => {
  const [mine, hers] = [await phones.take(coach), await phones.take(athlete)]
  vi.spyOn(hers.services.get(ImageProcessingService), 'isShowable').mockResolvedValue(false)
  expect(
    await mine.transfer(await mine.store(content, 'a.jpg', { type: 'image', displayName: 'a' })),
  ).toBeUndefined()
  const received = await hers.receive(coach, 'image')
  const page = createProfileMediaCubit(hers.services.get, coach.id)
  await page.load('image')
  await page.files.transfer(received.id ?? 0)
  // Null: the page does not offer to download the file again.
  expect([...page.files.state]).toEqual([[received.id, null]])
  expect(await hers.files.list(folderOf(coach, 'image'))).toEqual([])
})

it('deletes a received file that its key does not decrypt', async () => {
  const [mine, hers] = [await phones.take(coach), await phones.take(athlete)]
  expect(await mine.transfer(await mine.store(content))).toBeUndefined()
  const received = await hers.receive(coach, 'voice')
  vi.spyOn(hers.files, 'writeAt').mockImplementationOnce((path) => hers.files.write(path, content))
  expect(await hers.transfer(received.id)).toBe('errors.file_damaged')
  expect(await hers.files.list(folderOf(coach, 'voice'))).toEqual([])
  expect(await hers.transfer(received.id)).toBeUndefined()
})

describe('the files of a deleted or expired message', () => {
  const filesOf = (phone: MediaPhone) => phone.files.list(folderOf(coach, 'voice'))

  it('are deleted, and their upload is stopped', async () => {
    await phones.take(athlete)
    const mine = await phones.take(coach)
    const localId = await mine.store(content)
    order('PUT', 'parts/*', { delay: 3000 })
    const uploading = mine.transfer(localId)
    await expect.poll(() => phones.received('PUT', '*')).toHaveLength(1)
    const draft = { accountId: coach.id, peerId: athlete.id, localId }
    await mine.services.get(OutboundMessageRepository).discardDraft(draft)
    expect(await uploading).toBeUndefined()
    await expect.poll(() => filesOf(mine)).toEqual([])
  })

  it('are deleted at the next start if the message was never stored', async () => {
    await phones.take(athlete)
    const phone = await phones.take(coach)
    await phone.store(content)
    await phone.files.write(`${folderOf(coach, 'voice')}/lost.aac.temp`, content)
    phone.end()
    const restarted = await phones.take(coach, phone.device)
    await expect.poll(() => filesOf(restarted)).not.toContain('lost.aac.temp')
    // The file of the stored message stays. It may have lost the ending `.temp` by now, because its upload has resumed.
    expect((await filesOf(restarted)).join()).toContain('a.aac')
  })

  it('are deleted even if the clean-up record of another message is damaged', async () => {
    await phones.take(athlete)
    const mine = await phones.take(coach)
    const localId = await mine.store(content)
    const { database } = mine.device
    await database.run("INSERT INTO chat_media_cleanup VALUES(?,999,'{}')", [coach.id])
    const draft = { accountId: coach.id, peerId: athlete.id, localId }
    await mine.services.get(OutboundMessageRepository).discardDraft(draft)
    await expect.poll(() => filesOf(mine)).toEqual([])
    await expect.poll(() => database.all('SELECT * FROM chat_media_cleanup')).toEqual([])
  })

  it('are deleted even if those of other deleted messages have to wait', async () => {
    await phones.take(athlete)
    const mine = await phones.take(coach)
    const { database } = mine.device
    const localId = await mine.store(content)
    const [unreadable, copied] = [localId + 1, localId + 2]
    void mine.services.get(MediaOperationGuard).run(copied, () => new Promise(() => {}))
    const reading = vi.spyOn(mine.services.get(MediaMessageStore), 'read')
    for (const id of [unreadable, copied]) {
      await database.run(
        `INSERT INTO chat_media_cleanup SELECT user_account_id,?,json_object('id',?,'sender',sender_id,'receiver',
           receiver_id,'type',type,'value',json_set(value,'$.encryptedMessageKey','')||'','sentAt',sent_at,'status',status)
         FROM private_messages`,
        [id, id],
      )
    }
    await expect.poll(() => reading.mock.calls).not.toEqual([])
    const draft = { accountId: coach.id, peerId: athlete.id, localId }
    await mine.services.get(OutboundMessageRepository).discardDraft(draft)
    await expect.poll(() => filesOf(mine)).toEqual([])
    expect(await database.all('SELECT local_id FROM chat_media_cleanup')).toEqual([
      { local_id: unreadable },
      { local_id: copied },
    ])
  })

  it('are kept for as long as another message shows them', async () => {
    await phones.take(athlete)
    const mine = await phones.take(coach)
    const { database } = mine.device
    const expire = () =>
      database.run(
        `INSERT INTO chat_media_cleanup SELECT user_account_id,id+100,json_object('id',id+100,'messageId','other',
           'sender',sender_id,'receiver',receiver_id,'type',type,'value',value,'sentAt',sent_at,'status',status,
           'expiresAt',1) FROM private_messages`,
      )
    const waiting = () => database.all('SELECT * FROM chat_media_cleanup')
    const id = await mine.store(content)
    await expire()
    await expect.poll(waiting).toEqual([])
    expect(await filesOf(mine)).toEqual(['a.aac.temp'])

    await database.transaction(async () => {
      await expire()
      await database.run('DELETE FROM private_messages WHERE id=?', [id])
    })
    await expect.poll(waiting).toEqual([])
    await expect.poll(() => filesOf(mine)).toEqual([])
  })

  it('are deleted even if an older message of the same sender cannot be decrypted', async () => {
    const [mine, hers] = [await phones.take(coach), await phones.take(athlete)]
    expect(await mine.transfer(await mine.store(content, 'old.aac'))).toBeUndefined()
    await hers.receive(coach, 'voice')
    // The older message cannot be decrypted any more, as if its key was lost.
    await hers.device.database.run(
      "UPDATE private_messages SET value=json_set(value,'$.encryptedMessageKey','')",
    )
    expect(await mine.transfer(await mine.store(content, 'a.aac', { type: 'voice' }, 1))).toBeUndefined()
    await expect.poll(async () => (await hers.receive(coach, 'voice')).ttlSeconds).toBe(1)
    const { id, messageId } = await hers.receive(coach, 'voice')
    expect(await hers.transfer(id)).toBeUndefined()
    expect(await filesOf(hers)).toEqual(['a.aac'])
    const seen = { senderId: coach.id, messageId: messageId ?? '' }
    await hers.ask(() => hers.services.get(SendPrivateMessageSeenUseCase).call(athlete.id, seen))
    await expect.poll(() => filesOf(hers), { timeout: 5_000 }).toEqual([])
  })
})
