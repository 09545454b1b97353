import type { MediaPipelinePhase } from '@/application/media/media_pipeline_reporter'
import { AuthenticationFailure } from '@/core/errors/failure'
import { failed, mapResult, type Result, success } from '@/core/errors/result'
import {
  type PayloadMessage,
  privateMessageFileRetentionSeconds,
} from '@/domain/chat/messages/payload_message'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import { type FilePath, sealedPath, temporaryPath } from '@/domain/media/file_path'
import type { UploadReference } from '@/domain/media/file_repository'
import type { FileType } from '@/domain/media/file_type'
import type { MediaMessage } from '@/domain/media/media_message'
import type { MessageFileServices } from './message_file_services'

/** A file of the message: the message's own file, or the thumbnail of its video. */
export interface SentFile {
  readonly path: FilePath
  readonly type: FileType
  readonly name: string
  readonly mimeType: string
  readonly size: number
  readonly fileId: string | null
  readonly uploadSessionId: string | null
  /** Whether screens show its progress, which they do only for the message's own file. */
  readonly isAnnounced: boolean
}

/**
 * The upload of one message's file. Each finished step is stored in the message's description of the file at once, so
 * that the next try continues from there after an interruption.
 */
export class MessageFileUpload {
  /** The path of the original file, as the user has picked or recorded it. */
  readonly source: FilePath

  constructor(
    readonly messageId: number,
    private readonly message: PrivateMessage,
    readonly path: FilePath,
    readonly signal: AbortSignal,
    private readonly isCurrent: () => boolean,
    readonly services: MessageFileServices,
  ) {
    this.source = temporaryPath(path)
  }

  get payload(): PayloadMessage {
    return this.message.payload
  }

  get accountId(): string {
    return this.message.userAccountId
  }

  get ownerId(): string {
    return this.message.senderId
  }

  /** Stores the new description of the file, and returns it. */
  async save<Media extends MediaMessage>(media: Media): Promise<Result<Media>> {
    const saved = await this.services.descriptions.save(this.message, media)
    return mapResult(saved, () => media)
  }

  /** Reports the progress to the screens, unless the upload was cancelled. */
  report(phase: MediaPipelinePhase): void {
    if (!this.signal.aborted) this.services.reporter.report(this.messageId, phase)
  }

  /** Tells the screens to read the description and the file again. */
  tellRevised(): void {
    this.services.reporter.notifyPayloadRevised(this.messageId)
  }

  /**
   * Encrypts a file of the message, unless it is encrypted already. The key is stored before the encrypted file
   * replaces the plain one. After an interruption in between, the plain file is encrypted again with the stored key.
   */
  async seal<Media extends MediaMessage>(
    path: FilePath,
    media: Media,
    storedKey: string | null,
    describe: (key: string, size: number) => Media,
    onProgress?: (fraction: number) => void,
  ): Promise<Result<Media>> {
    const { encryption, files } = this.services
    if (this.message.payload.encryptionType !== 'e2ee') return success(media)
    if (storedKey && (await encryption.isEncrypted(path, storedKey))) return success(media)
    const key = storedKey ?? encryption.generateFileKey()
    const size = await encryption.encrypt(path, key, onProgress)
    const saved = await this.save(describe(key, size))
    if (!saved.ok) {
      await files.delete(sealedPath(path))
      return saved
    }
    await encryption.replace(path)
    this.tellRevised()
    return saved
  }

  /** Uploads the missing parts of a file. `describe` returns the description with the reference to the upload. */
  async send<Media extends MediaMessage>(
    { path, type, name, mimeType, size, fileId, uploadSessionId, isAnnounced }: SentFile,
    media: Media,
    describe: (upload: UploadReference) => Media,
  ): Promise<Result<Media>> {
    const { userAccountId, senderId, payload } = this.message
    const { encryptionType } = payload
    if (!this.isCurrent()) return failed(new AuthenticationFailure())
    let described = media
    const sent = await this.services.transfers.sendFile(
      path,
      {
        accountId: userAccountId,
        ownerId: senderId,
        requestSource: 'privateMessageFile',
        id: isAnnounced ? String(this.messageId) : `${this.messageId}:thumbnail`,
        fileId: fileId ?? '',
        uploadSessionId,
        fileType: type,
        encryptionType,
        requiresAccessToken: false,
        signal: this.signal,
      },
      {
        fileName: name,
        ttlSeconds: privateMessageFileRetentionSeconds(payload),
        mimeType,
        fileSize: size,
        isPublic: false,
        encryptionType,
      },
      async (upload) => {
        described = describe(upload)
        const saved = await this.save(described)
        if (!saved.ok) return saved
        return this.isCurrent() ? success() : failed(new AuthenticationFailure())
      },
    )
    return mapResult(sent, () => described)
  }
}
