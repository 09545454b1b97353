import { UnknownServerException, ValidationException } from '@/core/exceptions/server_exception'
import { list } from '@/core/json/json_reader'
import type { AppHttpClient, DownloadOptions, UploadOptions } from '@/core/network/app_http_client'
import type { CancellationToken } from '@/core/network/cancellation_token'
import type { FileMetadata } from '@/domain/media/file_metadata'
import type { UploadReference } from '@/domain/media/file_repository'
import type { PublicImage } from '@/domain/media/public_image'
import type { InitiatedUpload, PartUploadUrl, UploadRequest, UploadStatus } from '@/domain/media/upload'
import { nullWhenMissing } from '@/infrastructure/http/null_when_missing'
import { fileService } from '@/infrastructure/http/service_addresses'
import {
  readCompletedUpload,
  readFileMetadata,
  readInitiatedUpload,
  readPartUploadUrl,
  readPublicImages,
  readUploadStatus,
} from './file_dto'

export class FileRemoteDataSource {
  constructor(private readonly http: AppHttpClient) {}

  async initiateUpload(request: UploadRequest, cancelToken?: CancellationToken): Promise<InitiatedUpload> {
    const body = { ...request, extraMetadataJson: '{}' }
    const response = await this.http.post(fileService`Files/InitiateUpload`, {
      ifUnanswered: 'nothingChanged',
      body,
      cancelToken,
    })
    return response.read(readInitiatedUpload)
  }

  async getUploadUrls(
    { fileId, uploadSessionId }: UploadReference,
    parts: { urlCount: number; startFromPart: number },
    cancelToken?: CancellationToken,
  ): Promise<PartUploadUrl[]> {
    const body = { fileId, uploadSessionId, ...parts }
    const response = await this.http.post(fileService`Files/GetUploadUrls`, {
      ifUnanswered: 'nothingChanged',
      body,
      cancelToken,
    })
    return response.read(list(readPartUploadUrl))
  }

  /** The service has signed the URL, so the request needs no token. */
  uploadPart(url: string, part: Blob, options?: UploadOptions): Promise<void> {
    return this.http.putStream(new URL(url), part, options)
  }

  async getUploadStatus(
    { fileId, uploadSessionId }: UploadReference,
    cancelToken?: CancellationToken,
  ): Promise<UploadStatus> {
    const url = fileService`Files/GetUploadStatus/${fileId}`
    const response = await whenThere(this.http.get(url, { query: { uploadSessionId }, cancelToken }))
    return response.read(readUploadStatus)
  }

  async completeUpload(
    { fileId, uploadSessionId }: UploadReference,
    totalParts: number,
    cancelToken?: CancellationToken,
  ): Promise<void> {
    const body = { fileId, uploadSessionId: uploadSessionId ?? undefined, totalParts }
    const response = await this.http.post(fileService`Files/CompleteUpload`, {
      ifUnanswered: 'leaveOpen',
      body,
      cancelToken,
    })
    response.read(readCompletedUpload)
  }

  async abortUpload(
    { fileId, uploadSessionId }: UploadReference,
    cancelToken?: CancellationToken,
  ): Promise<void> {
    await this.http.delete(fileService`Files/AbortUpload/${fileId}/${uploadSessionId ?? ''}`, {
      ifUnanswered: 'sendAgain',
      cancelToken,
    })
  }

  async getFileMetadata(
    fileId: string,
    options?: Pick<DownloadOptions, 'headers' | 'cancelToken'>,
  ): Promise<FileMetadata> {
    const url = fileService`Files/GetFileMetadata/${fileId}`
    const response = await whenThere(this.http.get(url, options))
    return response.read(readFileMetadata)
  }

  async delete(fileId: string, cancelToken?: CancellationToken): Promise<void> {
    await this.http.delete(fileService`Files/DeleteFile/${fileId}`, {
      ifUnanswered: 'sendAgain',
      cancelToken,
    })
  }

  /** Downloads from a signed URL. */
  async *download(url: string, options?: DownloadOptions): AsyncGenerator<Uint8Array> {
    try {
      yield* this.http.getStream(new URL(url), options)
    } catch (error) {
      const isBeyondEnd = error instanceof UnknownServerException && error.statusCode === 416
      // The range begins after the end: the stored file is empty, or shorter than it should be.
      throw isBeyondEnd ? new ValidationException('errors.file_damaged') : error
    }
  }

  async getPublicImages(fileIds: readonly string[]): Promise<Map<string, PublicImage>> {
    const response = await this.http.post(fileService`Files/GetPublicImageVariants`, {
      ifUnanswered: 'nothingChanged',
      body: { fileIds },
      requiresAuth: false,
    })
    const images = response.read(readPublicImages).filter((image) => image !== null)
    return new Map(
      images.filter(({ fileId }) => fileIds.includes(fileId)).map((image) => [image.fileId, image]),
    )
  }
}

/** Reports a missing file with a text of its own, because the service deletes the files of messages after some time. */
async function whenThere<T>(request: Promise<T>): Promise<T> {
  const response = await nullWhenMissing(request)
  if (!response) throw new ValidationException('errors.file_gone')
  return response
}
