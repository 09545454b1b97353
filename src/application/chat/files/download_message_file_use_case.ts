import { isShowable } from '@/application/media/received_media'
import { ValidationFailure } from '@/core/errors/failure'
import { failed, flatResult, type Result, success } from '@/core/errors/result'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import type { FileOperationMetadata } from '@/domain/media/file_operation'
import { type FilePath, userFilePath } from '@/domain/media/file_path'
import type { VideoMessage } from '@/domain/media/media_message'
import type { MessageFileServices } from './message_file_services'

/** Downloads the file of a stored message. An encrypted file stays encrypted on this device. */
export class DownloadMessageFileUseCase {
  constructor(private readonly services: MessageFileServices) {}

  /** `messageId` is the local id. After a success the file is on this device, unless the download was cancelled. */
  async call(messageId: number, signal: AbortSignal): Promise<Result<void>> {
    const work = () => this.download(messageId, signal)
    return flatResult(await this.services.guard.runAsync(work, { context: 'DownloadMessageFileUseCase' }))
  }

  private async download(messageId: number, signal: AbortSignal): Promise<Result<void>> {
    const message = await this.findLive(messageId)
    if (!message) return failed(new ValidationFailure('errors.not_found'))
    const description = await this.services.descriptions.read(message)
    if (!description.ok) return description
    const media = description.value
    const { type, fileId, uploadSessionId, originalUniqueName, fileKey } = media
    const path = userFilePath(message.senderId, type, originalUniqueName)
    if (path === null) return failed(new ValidationFailure('errors.file_damaged'))
    if (fileId === '') return failed(new ValidationFailure('errors.download_failed', 'It was never uploaded'))
    if (await this.services.files.exists(path)) return success()
    // A timed message may have expired during the checks.
    if (message.ttlSeconds && !(await this.findLive(messageId))) {
      return failed(new ValidationFailure('errors.not_found'))
    }
    const file: FileOperationMetadata = {
      accountId: message.userAccountId,
      ownerId: message.senderId,
      requestSource: 'privateMessageFile',
      id: String(messageId),
      fileId,
      uploadSessionId,
      fileType: type,
      encryptionType: message.payload.encryptionType,
      requiresAccessToken:
        message.senderId !== message.userAccountId && message.payload.encryptionType !== 'e2ee',
      signal,
    }
    const [downloaded] = await Promise.all([
      this.fetch(path, file, fileKey),
      media.type === 'video' && this.fetchPicture(media, file),
    ])
    return downloaded
  }

  /** Downloads the thumbnail of a video. Without it, the blurred placeholder is shown. */
  private async fetchPicture(media: VideoMessage, video: FileOperationMetadata): Promise<void> {
    const { thumbnailOriginalUniqueName: name, thumbnailFileId: fileId, thumbnailFileKey } = media
    const path = name && userFilePath(video.ownerId, 'image', name)
    if (!path || !fileId || (await this.services.files.exists(path))) return
    const { thumbnailUploadSessionId: uploadSessionId } = media
    const picture = {
      ...video,
      id: `${video.id}:thumbnail`,
      accessAttachmentId: video.id,
      fileId,
      uploadSessionId,
      fileType: 'image',
    } as const
    await this.fetch(path, picture, thumbnailFileKey)
  }

  private fetch(path: FilePath, file: FileOperationMetadata, key: string | null): Promise<Result<void>> {
    const isSound = async (downloaded: FilePath) =>
      (key === null || (await this.services.encryption.isEncrypted(downloaded, key))) &&
      isShowable(this.services, file.fileType, downloaded, key)
    return this.services.transfers.downloadFile(path, file, { isSound })
  }

  private async findLive(messageId: number): Promise<PrivateMessage | null> {
    const message = await this.services.messages.findByLocalId(messageId)
    const isExpired =
      message !== null && message.expiresAt !== null && message.expiresAt <= this.services.time.now()
    return isExpired ? null : message
  }
}
