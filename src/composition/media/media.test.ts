import { beforeEach, describe, expect, it, vi } from 'vitest'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { FileTransferService } from '@/application/media/file_transfer/file_transfer_service'
import { composeApplication } from '@/composition/service_locator'
import { memoryDevice } from '@/composition/test/memory_device'
import { runningServices } from '@/composition/test/running_services'
import { AccountContext } from '@/core/context/account_context'
import { type Result, success } from '@/core/errors/result'
import { UserAccount } from '@/domain/account/user_account'
import type { FileOperationMetadata, FileProgressEvent } from '@/domain/media/file_operation'
import { temporaryPath } from '@/domain/media/file_path'
import { FileRepository } from '@/domain/media/file_repository'
import type { UploadRequest } from '@/domain/media/upload'
import { PrivateFileError } from '@/platform/files/private_files'
import { NodeUpload } from '@/platform/http/node_upload'
import type { ServiceLocator } from '@/platform/service_locator/service_locator'
import type { FaultOrder } from '../../../local_services/frame/faults'
import { coach } from '../../../local_services/people/first_people'
import { TestClient } from '../../../local_services/test_client'

const file = 'users/files/video/me/a.mp4'
const temporary = temporaryPath(file)
/** The bytes of a file, which is uploaded in three parts. The last part is shorter. */
const content = new Uint8Array(2_500_000).map((_, index) => index % 251)

const running = runningServices()
let device: ReturnType<typeof memoryDevice>
let services: ServiceLocator
let transfers: FileTransferService
let heard: FileProgressEvent[]

async function start() {
  services = await composeApplication(device.ground)
  transfers = services.get(FileTransferService)
  transfers.progress.subscribe((event) => heard.push(event))
}

beforeEach(async () => {
  vi.stubGlobal('XMLHttpRequest', NodeUpload)
  device = memoryDevice()
  heard = []
  await start()
  const client = new TestClient(running)
  await client.verify(coach.mobile)
  const account = new UserAccount(coach.id, coach.mobile)
  await services.get(AuthStateManager).login(account, client.accessToken, client.refreshToken)
})

const order = (method: string, path: string, fault: Partial<FaultOrder>) =>
  running.services.faults.order({ method, path: `/file/api/${path}`, ...fault })

const asCoach = <T>(work: () => Promise<Result<T>>): Promise<T | string> =>
  AccountContext.run(coach.id, async () => {
    const answer = await work()
    return answer.ok ? answer.value : answer.failure.messageKey
  })

const operation = (fileId: string, uploadSessionId: string | null = null): FileOperationMetadata => ({
  accountId: coach.id,
  ownerId: coach.id,
  requestSource: 'privateMessageFile',
  id: '7',
  fileId,
  uploadSessionId,
  fileType: 'video',
  encryptionType: 'e2ee',
  requiresAccessToken: false,
})

const request: UploadRequest = {
  fileName: 'a.mp4',
  ttlSeconds: null,
  mimeType: 'video/mp4',
  fileSize: content.length,
  isPublic: false,
}

async function initiate() {
  const upload = await asCoach(() => services.get(FileRepository).initiateUpload(request))
  if (typeof upload === 'string') throw new Error(upload)
  return upload
}

/** Uploads the file, deletes it on this device, and returns its id on the service. */
async function uploaded(): Promise<string> {
  const upload = await initiate()
  await device.files.write(file, content)
  expect(await asCoach(() => transfers.startUpload(file, upload, operation(upload.fileId)))).toBeUndefined()
  await device.files.delete(file)
  heard = []
  return upload.fileId
}

const download = (fileId: string) => asCoach(() => transfers.downloadFile(file, operation(fileId)))

const outcomes = () =>
  heard.flatMap(({ isCompleted, isCanceled }) =>
    isCompleted ? ['completed'] : isCanceled ? ['canceled'] : [],
  )

describe('an upload', () => {
  it('continues where it was interrupted, however often, and is completed only once', async () => {
    await device.files.write(file, content)
    const upload = await initiate()
    const metadata = operation(upload.fileId, upload.uploadSessionId)
    const faults: [method: string, path: string, answer: FaultOrder['answer'], times?: number][] = [
      ['PUT', 'parts/*/2', 'half'],
      ['GET', 'Files/GetUploadStatus/*', 'lost'],
      ['PUT', 'parts/*/3', 'lost'],
      ['POST', 'Files/CompleteUpload', 'refused', 2],
      ['POST', 'Files/CompleteUpload', 'lost'],
    ]
    const results = []
    for (const [index, [method, path, answer, times]] of faults.entries()) {
      order(method, path, { answer, times })
      results.push(await asCoach(() => (index === 0 ? begin() : transfers.resumeUpload(file, metadata))))
      await start()
    }
    function begin() {
      // The service may return only some of the upload URLs at first.
      return transfers.startUpload(file, { ...upload, uploadUrls: upload.uploadUrls.slice(0, 1) }, metadata)
    }
    // The last answer was lost, but the service reports the file as complete.
    expect(results).toEqual([...Array(4).fill(expect.stringMatching(/^errors\./)), undefined])
    expect(outcomes()).toEqual(['completed'])
    expect(running.services.received.find('POST', '*/CompleteUpload')).toHaveLength(3)
    const sent = running.services.received.find('PUT', '*/parts/*').map(({ path }) => path.slice(-1))
    expect(sent).toEqual(['1', '2', '2', '3'])
  })

  it.each<[times: number, answer: string | undefined, parts: string[]]>([
    [1, undefined, ['1', '2', '2', '3']],
    [2, 'errors.server', ['1', '2', '2']],
  ])('requests a new URL only once if its URL is refused (%i times)', async (times, answer, parts) => {
    await device.files.write(file, content)
    const upload = await initiate()
    order('PUT', 'parts/*/2', { answer: { status: 403 }, times })
    expect(await asCoach(() => transfers.startUpload(file, upload, operation(upload.fileId)))).toBe(answer)
    const sent = running.services.received.find('PUT', '*/parts/*').map(({ path }) => path.slice(-1))
    expect(sent).toEqual(parts)
  })

  it('starts again from the beginning if the service has forgotten it', async () => {
    await device.files.write(file, content)
    const forgotten = operation('019b0000-0000-7000-8000-000000000000', 'session')
    const names: string[] = []
    const sent = await asCoach(() =>
      transfers.sendFile(file, forgotten, request, async ({ fileId }) => {
        names.push(fileId)
        return success()
      }),
    )
    expect(sent).toBeUndefined()
    const status = services.get(FileRepository).getUploadStatus
    const [fileId = ''] = names
    expect(await asCoach(() => status({ fileId, uploadSessionId: null }))).toMatchObject({
      status: 'Completed',
    })
  })

  it('does not fail when it is cancelled, and does nothing more afterwards', async () => {
    await device.files.write(file, content)
    const upload = await initiate()
    order('PUT', 'parts/*/2', { delay: 5000 })
    const cancelling = new AbortController()
    const sending = asCoach(() =>
      transfers.startUpload(file, upload, { ...operation(upload.fileId), signal: cancelling.signal }),
    )
    await expect.poll(() => heard.length).toBeGreaterThan(0)
    cancelling.abort()
    expect(await sending).toBeUndefined()
    expect(outcomes()).toEqual(['canceled'])
  })
})

describe('a download', () => {
  it('continues where it was interrupted, however often, and ends with the same bytes', async () => {
    const fileId = await uploaded()
    const faults: Partial<FaultOrder>[] = [
      { answer: 'half' },
      { answer: 'refused' },
      { answer: 'half' },
      { answer: { status: 403 } },
      { answer: 'half' },
    ]
    let size = 0
    for (const fault of faults) {
      order('GET', 'contents/*', { bytesPerSecond: 50_000_000, ...fault })
      expect(await download(fileId)).toMatch(/^errors\./)
      expect(await device.files.size(temporary)).toBeGreaterThanOrEqual(size)
      size = await device.files.size(temporary)
      await start()
    }
    expect(size).toBeGreaterThan(content.length * 0.8)
    expect(await download(fileId)).toBeUndefined()
    expect(outcomes()).toEqual([...faults.map(() => 'canceled'), 'completed'])
    expect(Buffer.compare(await device.files.read(file), content)).toBe(0)
    expect(await device.files.exists(temporary)).toBe(false)
  })

  it('only renames the file if all bytes had arrived before the application was killed', async () => {
    const fileId = await uploaded()
    await device.files.write(temporary, content)
    expect(await download(fileId)).toBeUndefined()
    expect(running.services.received.find('GET', '*/contents/*')).toEqual([])
    expect(outcomes()).toEqual(['completed'])
    expect(await device.files.size(file)).toBe(content.length)
  })

  it.each<[what: string, metadata: object]>([
    ['no URL', { downloadUrl: null }],
    ['a URL on the device', { downloadUrl: 'file:///etc/passwd' }],
    ['a size that is too small', { size: 1_000_000 }],
  ])('fails and leaves no file if the service returns %s', async (_, change) => {
    const fileId = await uploaded()
    const metadata = await asCoach(() => services.get(FileRepository).getFileMetadata(fileId))
    const rest = { fileId, fileName: '', mimeType: '', isPublic: false, createdAt: '2025-01-01' }
    const body = { ...rest, ...(metadata as object), ...change }
    order('GET', 'Files/GetFileMetadata/*', { answer: { status: 200, body } })
    expect(await download(fileId)).toBe('errors.download_failed')
    expect(await device.files.list('users/files/video/me')).toEqual([])
  })

  it('stops if the disk is full, and deletes what it has written', async () => {
    const fileId = await uploaded()
    await device.files.write(temporary, content.slice(0, 1000))
    vi.spyOn(device.files, 'writeAt').mockRejectedValueOnce(new PrivateFileError('no_space', 'full'))
    expect(await download(fileId)).toBe('errors.storage_full')
    expect(outcomes()).toEqual(['canceled'])
    expect(await device.files.list('users/files/video/me')).toEqual([])
  })
})
