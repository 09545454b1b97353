import type { Guard } from '@/core/errors/guard'
import type { DownloadOptions, UploadOptions } from '@/core/network/app_http_client'
import type { CancellationToken } from '@/core/network/cancellation_token'
import type { UploadRequest } from '@/domain/entities/files/upload'
import { FileRepository, type UploadReference } from '@/domain/repositories/file_repository'
import type { FileRemoteDataSource } from '@/infrastructure/data_sources/remote/file_remote_data_source'

export class FileRepositoryImpl extends FileRepository {
  constructor(
    private readonly remote: FileRemoteDataSource,
    private readonly guard: Guard,
  ) {
    super()
  }

  initiateUpload(request: UploadRequest, cancelToken?: CancellationToken) {
    return this.run('initiateUpload', () => this.remote.initiateUpload(request, cancelToken))
  }

  getUploadUrls(
    upload: UploadReference,
    parts: { urlCount: number; startFromPart: number },
    cancelToken?: CancellationToken,
  ) {
    return this.run('getUploadUrls', () => this.remote.getUploadUrls(upload, parts, cancelToken))
  }

  uploadPart(url: string, part: Blob, options?: UploadOptions) {
    return this.run('uploadPart', () => this.remote.uploadPart(url, part, options))
  }

  getUploadStatus(upload: UploadReference, cancelToken?: CancellationToken) {
    return this.run('getUploadStatus', () => this.remote.getUploadStatus(upload, cancelToken))
  }

  completeUpload(upload: UploadReference, totalParts: number, cancelToken?: CancellationToken) {
    return this.run('completeUpload', () => this.remote.completeUpload(upload, totalParts, cancelToken))
  }

  abortUpload(upload: UploadReference, cancelToken?: CancellationToken) {
    return this.run('abortUpload', () => this.remote.abortUpload(upload, cancelToken))
  }

  getFileMetadata(fileId: string, options?: Pick<DownloadOptions, 'headers' | 'cancelToken'>) {
    return this.run('getFileMetadata', () => this.remote.getFileMetadata(fileId, options))
  }

  delete(fileId: string, cancelToken?: CancellationToken) {
    return this.run('delete', () => this.remote.deleteFile(fileId, cancelToken))
  }

  getPublicImages(fileIds: readonly string[]) {
    return this.run('getPublicImages', () => this.remote.getPublicImages(fileIds))
  }

  download(url: string, options?: DownloadOptions) {
    return this.remote.download(url, options)
  }

  private run<T>(operation: string, action: () => Promise<T>) {
    return this.guard.runAsync(action, { context: `FileRepository.${operation}` })
  }
}
