import { steadyProgress } from '@/application/media/steady_progress'
import { AccountContext } from '@/core/context/account_context'
import { AuthenticationFailure, ValidationFailure } from '@/core/errors/failure'
import { failed, flatResult, type Result, success } from '@/core/errors/result'
import { userFilePath } from '@/domain/media/file_path'
import type { MediaMessage } from '@/domain/media/media_message'
import type { MessageFileServices } from './message_file_services'
import { MessageFileUpload } from './message_file_upload'
import { prepareImage } from './prepare_image'
import { prepareVideo } from './prepare_video'
import { prepareVoice } from './prepare_voice'
import { sendThumbnail } from './send_thumbnail'
import type { SendUploadedMessageUseCase } from './send_uploaded_message_use_case'
import type { UnfinishedUploads } from './unfinished_uploads'
import { VideoPreviews } from './video_preview'

/**
 * Prepares and uploads the file of a stored message, which is sent once the file has arrived. After an interruption,
 * the next call continues where this one stopped. A cancelled upload counts as a success.
 */
export class UploadMessageFileUseCase {
  private readonly previews: VideoPreviews

  constructor(
    private readonly services: MessageFileServices,
    private readonly unfinished: Pick<UnfinishedUploads, 'endPreparing'>,
    private readonly arrived: Pick<SendUploadedMessageUseCase, 'call'>,
  ) {
    this.previews = new VideoPreviews(services)
  }

  /** `messageId` is the local id. */
  async call(messageId: number, signal: AbortSignal): Promise<Result<void>> {
    const accountId = AccountContext.currentIdOrNull
    const isCurrent = accountId === null ? null : this.services.accounts.captureSession(accountId)
    if (accountId === null || !isCurrent) return failed(new AuthenticationFailure())
    const work = () => this.upload(messageId, accountId, signal, isCurrent)
    return flatResult(await this.services.guard.runAsync(work, { context: 'UploadMessageFileUseCase' }))
  }

  private async upload(
    messageId: number,
    accountId: string,
    signal: AbortSignal,
    isCurrent: () => boolean,
  ): Promise<Result<void>> {
    const message = await this.services.messages.findByLocalId(messageId)
    if (!message) return failed(new ValidationFailure('errors.not_found'))
    if (message.userAccountId !== accountId || !isCurrent()) return failed(new AuthenticationFailure())
    const description = await this.services.descriptions.read(message)
    if (!description.ok) return description
    const media = description.value
    const path = userFilePath(message.senderId, media.type, media.originalUniqueName)
    if (path === null) return failed(new ValidationFailure('errors.file_damaged'))

    const upload = new MessageFileUpload(messageId, message, path, signal, isCurrent, this.services)
    const prepared = await this.prepare(media, upload)
    if (signal.aborted) return success()
    if (!prepared.ok) return prepared
    const sealed = await this.seal(prepared.value, upload)
    if (!sealed.ok) return sealed
    if (signal.aborted) return success()
    await this.unfinished.endPreparing({ accountId, messageId })
    const ready =
      sealed.value.type === 'video' ? await sendThumbnail(sealed.value, upload, this.previews) : sealed
    if (signal.aborted) return success()
    return ready.ok ? this.send(ready.value, upload) : ready
  }

  private prepare(media: MediaMessage, upload: MessageFileUpload): Promise<Result<MediaMessage>> {
    if (media.type === 'voice') return prepareVoice(media, upload)
    if (media.type === 'image') return prepareImage(media, upload, this.services.preparation)
    upload.report({ stage: 'preparing' })
    return prepareVideo(media, upload, this.services.preparation, this.previews)
  }

  private seal(media: MediaMessage, upload: MessageFileUpload): Promise<Result<MediaMessage>> {
    return upload.seal(
      upload.path,
      media,
      media.fileKey,
      (fileKey, size) => ({ ...media, fileKey, size }),
      media.type === 'video'
        ? steadyProgress((fraction) => upload.report({ stage: 'preparing', fraction }))
        : undefined,
    )
  }

  private async send(media: MediaMessage, upload: MessageFileUpload): Promise<Result<void>> {
    const { type, displayName: name, mimeType, size, fileId, uploadSessionId } = media
    const sent = await upload.send(
      { path: upload.path, type, name, mimeType, size, fileId, uploadSessionId, isAnnounced: true },
      media,
      (uploaded) => ({ ...media, ...uploaded }),
    )
    if (!sent.ok) return sent
    if (!upload.signal.aborted) await this.arrived.call(upload.accountId, upload.messageId)
    return success()
  }
}
