// The application without its screens. The test uses its files through `window.media`.
import '@/platform/async_context/install'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { FileTransferService } from '@/application/media/file_transfer/file_transfer_service'
import { MediaEncryptionService } from '@/application/media/media_encryption_service'
import { composeApplication } from '@/composition/service_locator'
import { browserDevice } from '@/composition/start/device'
import { AccountContext } from '@/core/context/account_context'
import type { Result } from '@/core/errors/result'
import { UserAccount } from '@/domain/account/user_account'
import type { FileOperationMetadata } from '@/domain/media/file_operation'
import { FileRepository } from '@/domain/media/file_repository'
import { startDatabaseWorker } from '@/infrastructure/database/start_database_worker'
import { FileUrls } from '@/platform/files/file_urls'
import { PrivateFiles } from '@/platform/files/private_files'
import { soundFileHeader } from '@/platform/media/test/sound_file_header'
import { ApplicationUpdate } from '@/platform/offline/application_update'
import { StoredPreferences } from '@/platform/preferences/stored_preferences'

const path = 'users/files/video/me/large.mp4'

async function start() {
  const device = await browserDevice({
    databaseWorker: startDatabaseWorker(),
    preferences: StoredPreferences.load(),
  })
  const { get } = await composeApplication(device)
  const [files, transfers] = [get(PrivateFiles), get(FileTransferService)]
  const media = {
    /** The largest number of bytes that a transfer has reported so far. */
    moved: 0,

    async signIn(id: string, mobile: string, accessToken: string, refreshToken: string) {
      await get(AuthStateManager).login(new UserAccount(id, mobile), accessToken, refreshToken)
    },

    /** Stores a file in which each megabyte is different, and returns its digest. */
    async store(megabytes: number) {
      const pieces = Array.from({ length: megabytes }, (_, index) => {
        const piece = new Uint32Array(256 * 1024)
        for (let at = 0; at < piece.length; at++) piece[at] = at * 2654435761 + index
        return piece
      })
      await files.write(path, new Blob(pieces))
      return media.digest()
    },

    async digest() {
      const digest = await crypto.subtle.digest('SHA-256', await files.read(path))
      return Array.from(new Uint8Array(digest), (byte) => byte.toString(16)).join()
    },

    delete: () => files.delete(path),
    list: () => files.list('users/files/video/me'),

    initiate: (accountId: string) =>
      answerOf(accountId, async () => {
        const request = { fileName: 'large.mp4', ttlSeconds: null, mimeType: 'video/mp4', isPublic: false }
        return get(FileRepository).initiateUpload({ ...request, fileSize: await files.size(path) })
      }),

    /** Returns undefined if the file was uploaded, and otherwise the text key of the error. */
    upload: (operation: FileOperationMetadata) =>
      answerOf(operation.accountId, () => transfers.resumeUpload(path, operation)),
    download: (operation: FileOperationMetadata) =>
      answerOf(operation.accountId, () => transfers.downloadFile(path, operation)),

    storeInTheClear: (text: string) => files.write('clear', new Blob([text])),

    /** Encrypts this many minutes of noise, and returns the URL at which a player can open it. */
    async seal(minutes: number, noise: string) {
      const key = get(MediaEncryptionService).generateFileKey()
      await files.write(path, soundOf(minutes, noise))
      await get(MediaEncryptionService).encrypt(path, key)
      await get(MediaEncryptionService).replace(path)
      return get(FileUrls).hold(path, key)
    },
  }
  transfers.progress.subscribe(({ transferredBytes }) => {
    media.moved = Math.max(media.moved, transferredBytes)
  })
  Object.assign(window, { media })
  await new ApplicationUpdate().start(Promise.resolve())
  return media
}

function soundOf(minutes: number, noise: string): Blob {
  const rate = 44_100
  const length = minutes * 60 * rate
  return new Blob([soundFileHeader(length, rate), noise.repeat(length / noise.length)])
}

async function answerOf<T>(accountId: string, work: () => Promise<Result<T>>): Promise<T | string> {
  const answer = await AccountContext.run(accountId, work)
  return answer.ok ? answer.value : answer.failure.messageKey
}

export type MediaApplication = Awaited<ReturnType<typeof start>>

void start()
