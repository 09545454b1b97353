import type { Result } from '@/core/errors/result'
import type { DownloadOptions, UploadOptions } from '@/core/network/app_http_client'
import type { CancellationToken } from '@/core/network/cancellation_token'
import type { FileMetadata } from './file_metadata'
import type { PublicImage } from './public_image'
import type { InitiatedUpload, PartUploadUrl, UploadRequest, UploadStatus } from './upload'

/** One upload on the file service. */
export interface UploadReference {
  readonly fileId: string
  readonly uploadSessionId: string | null
}

/** The file service, request by request. `FileTransferService` moves whole files. */
export abstract class FileRepository {
  abstract initiateUpload(
    request: UploadRequest,
    cancelToken?: CancellationToken,
  ): Promise<Result<InitiatedUpload>>
  /** Fresh addresses for `urlCount` parts from `startFromPart` on; the service may give fewer. */
  abstract getUploadUrls(
    upload: UploadReference,
    parts: { urlCount: number; startFromPart: number },
    cancelToken?: CancellationToken,
  ): Promise<Result<PartUploadUrl[]>>
  abstract uploadPart(url: string, part: Blob, options?: UploadOptions): Promise<Result<void>>
  abstract getUploadStatus(
    upload: UploadReference,
    cancelToken?: CancellationToken,
  ): Promise<Result<UploadStatus>>
  abstract completeUpload(
    upload: UploadReference,
    totalParts: number,
    cancelToken?: CancellationToken,
  ): Promise<Result<void>>
  abstract abortUpload(upload: UploadReference, cancelToken?: CancellationToken): Promise<Result<void>>
  abstract getFileMetadata(
    fileId: string,
    options?: Pick<DownloadOptions, 'headers' | 'cancelToken'>,
  ): Promise<Result<FileMetadata>>
  abstract delete(fileId: string, cancelToken?: CancellationToken): Promise<Result<void>>
  /** The pictures by file id; one that the service does not have is not there. */
  abstract getPublicImages(fileIds: readonly string[]): Promise<Result<Map<string, PublicImage>>>

  /** Throws what goes wrong, at the address as well as on the way. */
  abstract download(url: string, options?: DownloadOptions): AsyncIterable<Uint8Array>
}
