import type { Result } from '@/core/errors/result'
import type { DownloadOptions, UploadOptions } from '@/core/network/app_http_client'
import type { CancellationToken } from '@/core/network/cancellation_token'
import type { FileMetadata } from './file_metadata'
import type { PublicImage } from './public_image'
import type { InitiatedUpload, PartUploadUrl, UploadRequest, UploadStatus } from './upload'

/** Identifies an upload at the file service. */
export interface UploadReference {
  readonly fileId: string
  readonly uploadSessionId: string | null
}

/** The individual requests to the file service. To transfer whole files, use `FileTransferService`. */
export abstract class FileRepository {
  abstract initiateUpload(
    request: UploadRequest,
    cancelToken?: CancellationToken,
  ): Promise<Result<InitiatedUpload>>
  /** Returns new URLs for `urlCount` parts, beginning with `startFromPart`. The service may return fewer. */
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
  /** Returns the pictures by file id, without those that the service does not have. */
  abstract getPublicImages(fileIds: readonly string[]): Promise<Result<Map<string, PublicImage>>>

  /** Throws if the URL is invalid or the download fails, instead of returning a `Result`. */
  abstract download(url: string, options?: DownloadOptions): AsyncIterable<Uint8Array>
}
