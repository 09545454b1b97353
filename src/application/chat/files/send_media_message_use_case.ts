import { AccountContext } from '@/core/context/account_context'
import {
  AuthenticationFailure,
  type Failure,
  FileTooLargeFailure,
  ValidationFailure,
} from '@/core/errors/failure'
import { failed, flatResult, type Result } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import { plainPayload } from '@/domain/chat/messages/payload_message'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import { largestUpload } from '@/domain/media/file_limits'
import { type FilePath, temporaryPath, userFilePath } from '@/domain/media/file_path'
import { type MediaMessage, writeMediaMessage } from '@/domain/media/media_message'
import { lengthOfVoice } from '@/domain/media/voice_length'
import type { SendPrivateMessageUseCase } from '../messages/send_private_message_use_case'
import type { MessageFileServices } from './message_file_services'

/** The part of a video that is to be sent, in seconds, and how large it is shown. */
export interface VideoSelection {
  readonly start: number | null
  readonly end: number | null
  readonly width: number
  readonly height: number
}

export type PickedMedia =
  | { readonly type: 'image'; readonly displayName: string }
  | { readonly type: 'video'; readonly displayName: string; readonly selection: VideoSelection }
  | { readonly type: 'voice' }

export interface SendMediaMessageParams {
  readonly receiverId: string
  /**
   * The name of the file, which is at the temporary path for this name among the account's own files. A video may come
   * there later, because copying it can take long.
   */
  readonly fileName: string
  readonly media: PickedMedia
  /** When the newest message on the user's screen was sent; null if there is none. */
  readonly latestSentAt: number | null
  readonly sentAt: number
  readonly replyToMessageId: string | null
  /** How long messages of the conversation exist after they were seen; null if they do not expire. */
  readonly ttlSeconds: number | null
  readonly isWanted?: () => Promise<boolean>
}

const isOfNoUse = (failure: Failure) =>
  failure instanceof ValidationFailure || failure instanceof FileTooLargeFailure

/** Whether only the user can do something about the failure. Other failures, such as a full disk, can pass. */
export const isMediaRefused = (failure: Failure) =>
  isOfNoUse(failure) || failure instanceof AuthenticationFailure

const mayBeSentLater = ({ type }: PickedMedia, failure: Failure) =>
  failure instanceof AuthenticationFailure || (type === 'voice' && !isOfNoUse(failure))

/**
 * Stores the message for a file that the user has picked or recorded. `UploadMessageFileUseCase` uploads the file
 * afterwards. If the message cannot be stored, the file is deleted, unless the user only has to sign in again. A
 * recording has no other copy, so it is kept as long as its message may still be stored.
 */
export class SendMediaMessageUseCase extends AccountUseCase<PrivateMessage, SendMediaMessageParams> {
  constructor(
    private readonly services: MessageFileServices,
    private readonly sending: Pick<SendPrivateMessageUseCase, 'call'>,
  ) {
    super()
  }

  protected async execute(params: SendMediaMessageParams): Promise<Result<PrivateMessage>> {
    const accountId = AccountContext.currentId
    const path = userFilePath(accountId, params.media.type, params.fileName)
    if (path === null) return failed(new ValidationFailure('errors.file_damaged'))
    const picked = temporaryPath(path)
    const work = () => this.send(accountId, picked, params)
    const result = flatResult(
      await this.services.guard.runAsync(work, { context: 'SendMediaMessageUseCase' }),
    )
    if (!result.ok && !mayBeSentLater(params.media, result.failure)) await this.discard(picked)
    return result
  }

  private async send(
    accountId: string,
    picked: FilePath,
    {
      receiverId,
      fileName,
      media,
      latestSentAt,
      sentAt,
      replyToMessageId,
      ttlSeconds,
      isWanted,
    }: SendMediaMessageParams,
  ): Promise<Result<PrivateMessage>> {
    const isCurrent = this.services.accounts.captureSession(accountId)
    if (!isCurrent) return failed(new AuthenticationFailure())
    const refusal = media.type === 'video' ? null : await this.check(picked)
    if (refusal) return failed(refusal)
    const description = await this.describe(picked, fileName, media)
    if (!isCurrent()) return failed(new AuthenticationFailure())
    const payload = {
      ...plainPayload(writeMediaMessage(description), ttlSeconds),
      encryptionType: 'e2ee',
    } as const
    return this.sending.call(accountId, {
      receiverId,
      payload,
      type: media.type,
      latestSentAt,
      sentAt,
      replyToMessageId,
      isWanted,
    })
  }

  private async check(picked: FilePath): Promise<Failure | null> {
    const { files } = this.services
    if (!(await files.exists(picked))) return new ValidationFailure('errors.media_source_missing')
    const size = await files.size(picked)
    if (size === 0) return new ValidationFailure('errors.file_empty')
    return size > largestUpload ? new FileTooLargeFailure() : null
  }

  /** A size of 0 and an empty blur hash say that the file still has to be prepared. */
  private async describe(
    picked: FilePath,
    originalUniqueName: string,
    media: PickedMedia,
  ): Promise<MediaMessage> {
    const file = { originalUniqueName, fileId: '', uploadSessionId: null, fileKey: null }
    if (media.type === 'voice') {
      const sound = await this.services.files.read(picked)
      const duration = Math.floor(lengthOfVoice(sound))
      return { ...media, ...file, displayName: 'voice', size: sound.length, mimeType: 'audio/aac', duration }
    }
    const { displayName } = media
    const picture = { ...file, displayName, size: 0, blurHash: '', caption: null }
    if (media.type === 'image') {
      const frame = (await this.services.images().readImageFrameSize(picked)) ?? { width: 0, height: 0 }
      return { type: 'image', ...picture, mimeType: 'image/jpeg', ...frame }
    }
    const { start, end, width, height } = media.selection
    return {
      type: 'video',
      ...picture,
      mimeType: 'video/mp4',
      width,
      height,
      duration: end !== null && end > (start ?? 0) ? Math.trunc(end - (start ?? 0)) : 0,
      thumbnailOriginalUniqueName: null,
      thumbnailFileId: null,
      thumbnailUploadSessionId: null,
      thumbnailSize: 0,
      thumbnailMimeType: 'image/jpeg',
      thumbnailFileKey: null,
      trimStartMs: start === null ? null : Math.round(start * 1000),
      trimEndMs: end === null ? null : Math.round(end * 1000),
      thumbnailIsPublic: false,
    }
  }

  private async discard(picked: FilePath): Promise<void> {
    await this.services.guard.runBoundary(
      () => this.services.files.delete(picked),
      'SendMediaMessageUseCase.discard',
    )
  }
}
