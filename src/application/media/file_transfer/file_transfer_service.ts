import { type Observable, Subject } from 'rxjs'
import type { Guard } from '@/core/errors/guard'
import { flatResult, type Result, success } from '@/core/errors/result'
import { CancellationToken } from '@/core/network/cancellation_token'
import type { FileMetadata } from '@/domain/media/file_metadata'
import type { FileOperationMetadata, FileProgressEvent } from '@/domain/media/file_operation'
import type { FilePath } from '@/domain/media/file_path'
import type { FileRepository, UploadReference } from '@/domain/media/file_repository'
import { type InitiatedUpload, isFinalized, missingParts, type UploadRequest } from '@/domain/media/upload'
import type { PrivateFiles } from '@/platform/files/private_files'
import { type DownloadChecks, download } from './download'
import type { FileAccessTokenResolver } from './file_access_token_resolver'
import { Transfer } from './transfer'
import { type Remaining, upload } from './upload'

/**
 * Uploads and downloads files. An interrupted transfer continues from where it stopped when it is started again. A
 * cancelled one ends as a success, once it no longer uses its file.
 */
export class FileTransferService {
  private readonly transfers = new Map<string, Transfer>()
  private readonly events = new Subject<FileProgressEvent>()

  /** Emits the progress of all transfers. */
  readonly progress: Observable<FileProgressEvent> = this.events

  constructor(
    private readonly repository: FileRepository,
    private readonly files: PrivateFiles,
    private readonly accessTokens: FileAccessTokenResolver,
    private readonly guard: Guard,
  ) {}

  /**
   * Uploads a file. If `metadata` has the `fileId` of an upload that was begun before, sends only the missing parts.
   * `note` stores the ids of a new upload, with which the next attempt can continue.
   */
  async sendFile(
    path: FilePath,
    metadata: FileOperationMetadata,
    request: UploadRequest,
    note: (upload: UploadReference) => Promise<Result<void>>,
  ): Promise<Result<void>> {
    if (metadata.fileId) {
      const resumed = await this.resumeUpload(path, metadata)
      // The service deletes files after some time, and also unfinished uploads. Then the upload begins again.
      if (resumed.ok || resumed.failure.messageKey !== 'errors.file_gone') return resumed
    }
    const cancelToken = new CancellationToken(metadata.signal)
    const initiated = await this.repository.initiateUpload(request, cancelToken)
    if (!initiated.ok) return cancelToken.isCancelled ? success() : initiated
    const { fileId, uploadSessionId } = initiated.value
    const noted = await note({ fileId, uploadSessionId })
    return noted.ok
      ? this.startUpload(path, initiated.value, { ...metadata, fileId, uploadSessionId })
      : noted
  }

  /** Uploads the file that was just announced with `FileRepository.initiateUpload`. */
  startUpload(
    path: FilePath,
    { uploadType, totalParts, chunkSize, uploadUrls }: InitiatedUpload,
    metadata: FileOperationMetadata,
  ): Promise<Result<void>> {
    const isWhole = uploadType === 'single' || totalParts <= 1
    const parts = Array.from({ length: isWhole ? 1 : totalParts }, (_, index) => index + 1)
    return this.run(metadata, 'startUpload', (transfer) =>
      this.send(path, transfer, { totalParts, chunkSize: isWhole ? null : chunkSize, parts, uploadUrls }),
    )
  }

  /** Uploads the parts of a file that the service does not have yet. */
  resumeUpload(path: FilePath, metadata: FileOperationMetadata): Promise<Result<void>> {
    return this.run(metadata, 'resumeUpload', async (transfer) => {
      const answer = await this.repository.getUploadStatus(metadata, transfer.cancelToken)
      if (!answer.ok) return answer
      const status = answer.value
      if (isFinalized(status)) {
        transfer.complete(await this.files.size(path))
        return success()
      }
      const { totalParts, chunkSize } = status
      const parts = missingParts(status)
      return this.send(path, transfer, {
        totalParts,
        chunkSize: totalParts > 1 ? chunkSize : null,
        parts,
        uploadUrls: [],
      })
    })
  }

  /** Requests the metadata of a file, with the access token if one is needed. */
  async getFileMetadata(metadata: FileOperationMetadata): Promise<Result<FileMetadata>> {
    const headers = await this.headersFor(metadata)
    return headers.ok ? this.repository.getFileMetadata(metadata.fileId, { headers: headers.value }) : headers
  }

  /** Downloads a file. It is complete once it exists at `path`: until then, it grows at its temporary path. */
  downloadFile(
    path: FilePath,
    metadata: FileOperationMetadata,
    checks: DownloadChecks = {},
  ): Promise<Result<void>> {
    return this.run(metadata, 'downloadFile', async (transfer) => {
      const headers = await this.headersFor(metadata)
      if (!headers.ok) return headers
      return download(path, transfer, headers.value, this.repository, this.files, checks)
    })
  }

  private async send(path: FilePath, transfer: Transfer, remaining: Remaining): Promise<Result<void>> {
    const headers = await this.headersFor(transfer.metadata)
    if (!headers.ok) return headers
    return upload(await this.files.readBlob(path), transfer, headers.value, this.repository, remaining)
  }

  /** Runs one transfer at a time for each key. A new one cancels the old one, and waits until that has ended. */
  private async run(
    metadata: FileOperationMetadata,
    name: string,
    work: (transfer: Transfer) => Promise<Result<void>>,
  ): Promise<Result<void>> {
    const key = `${metadata.requestSource}_${metadata.id}`
    const replaced = this.transfers.get(key)
    replaced?.cancelToken.cancel()
    const transfer = new Transfer(metadata, (event) => this.events.next(event))
    this.transfers.set(key, transfer)
    const running = this.guard.runAsync(
      async () => {
        await replaced?.ended
        return transfer.isCancelled ? success() : work(transfer)
      },
      { context: `FileTransferService.${name}` },
    )
    transfer.ended = running
    const result = await running
    if (this.transfers.get(key) === transfer) this.transfers.delete(key)
    return transfer.isCancelled ? success() : flatResult(result)
  }

  private async headersFor(metadata: FileOperationMetadata): Promise<Result<Record<string, string>>> {
    const token = await this.accessTokens.resolve(metadata)
    if (!token.ok) return token
    return success({
      'content-type': contentTypes[metadata.fileType],
      ...(metadata.encryptionType === 'aes256' && { 'x-amz-server-side-encryption': 'AES256' }),
      ...(token.value !== null && { file_access_token: token.value }),
    })
  }
}

const contentTypes = { image: 'image/jpeg', voice: 'audio/aac', video: 'video/mp4', file: '', unknown: '' }
