import { ValidationFailure } from '@/core/errors/failure'
import { failed, flatResult, mapResult, type Result, success } from '@/core/errors/result'
import { type FilePath, temporaryPath, userFilePath } from '@/domain/media/file_path'
import type { ImageMessage, MediaMessage, VideoMessage } from '@/domain/media/media_message'
import type { VideoMetadata } from '@/domain/media/video_plan'
import type { MessageFileServices } from './message_file_services'
import { VideoPreviews } from './video_preview'

/** Stores the message's new description of its file. */
type Save = (media: MediaMessage) => Promise<Result<void>>

/**
 * Finds out what the message's bubble can show before the file is prepared and sent: for example its width and height,
 * a blurred placeholder, a video's thumbnail. If this fails, the upload does it later.
 */
export class PreviewMessageFileUseCase {
  private readonly previews: VideoPreviews

  constructor(private readonly services: MessageFileServices) {
    this.previews = new VideoPreviews(services)
  }

  /** `messageId` is the local id. Returns whether the message shows something new. */
  async call(messageId: number): Promise<Result<boolean>> {
    const work = () => this.preview(messageId)
    return flatResult(await this.services.guard.runAsync(work, { context: 'PreviewMessageFileUseCase' }))
  }

  private async preview(messageId: number): Promise<Result<boolean>> {
    const message = await this.services.messages.findByLocalId(messageId)
    if (!message) return failed(new ValidationFailure('errors.not_found'))
    const description = await this.services.descriptions.read(message)
    if (!description.ok) return description
    const media = description.value
    const path = userFilePath(message.senderId, media.type, media.originalUniqueName)
    const picked = path && temporaryPath(path)
    if (!picked || media.fileKey !== null || !(await this.services.files.exists(picked)))
      return success(false)
    const save = (previewed: MediaMessage) => this.services.descriptions.save(message, previewed)
    const saved = await this.complete(media, picked, message.senderId, save)
    return saved ? mapResult(saved, () => true) : success(false)
  }

  /** Returns null if nothing is missing, or if the preview can only be made after the file has been prepared. */
  private async complete(
    media: MediaMessage,
    picked: FilePath,
    ownerId: string,
    save: Save,
  ): Promise<Result<void> | null> {
    if (media.type === 'image') return this.completeImage(media, picked, save)
    return media.type === 'video' ? this.completeVideo(media, picked, ownerId, save) : null
  }

  private async completeImage(
    media: ImageMessage,
    picked: FilePath,
    save: Save,
  ): Promise<Result<void> | null> {
    const isMeasured = media.width > 0 && media.height > 0
    if (isMeasured && media.blurHash !== '') return null
    const frame = isMeasured ? media : await this.services.images().readImageFrameSize(picked)
    const { width, height } = frame ?? media
    const blurHash = await this.services.images().encodeBlurHash(await this.services.files.readBlob(picked))
    return save({ ...media, width, height, blurHash })
  }

  private async completeVideo(
    media: VideoMessage,
    picked: FilePath,
    ownerId: string,
    save: Save,
  ): Promise<Result<void> | null> {
    // Videos in other containers get their preview after they have been converted.
    if (!/\.(mp4|m4v)$/i.test(media.displayName.trim().replace(/[?#].*/, ''))) return null
    const { files, videos } = this.services
    const part = partFrom(media) ?? partOf(await videos().probe(await files.readBlob(picked)), media)
    if (!part) return null
    const { width, height, start, end } = part
    return this.previews.complete(ownerId, picked, media, part, (preview) =>
      save({ ...media, ...preview, width, height, duration: Math.round(end - start) }),
    )
  }
}

/** The part of a video that is sent, in seconds, and how large it is shown. */
export interface VideoPart {
  readonly start: number
  readonly end: number
  readonly width: number
  readonly height: number
}

/** Reads the part from the message's description; null if that is incomplete. */
function partFrom({ width, height, duration, trimStartMs, trimEndMs }: VideoMessage): VideoPart | null {
  const start = (trimStartMs ?? 0) / 1000
  const end = trimEndMs === null ? start + duration : trimEndMs / 1000
  return width > 0 && height > 0 && duration > 0 && start >= 0 && start < end
    ? { start, end, width, height }
    : null
}

/** Reads the part from the file's metadata; null if that is incomplete. */
function partOf(
  { width, height, seconds }: VideoMetadata,
  { trimStartMs, trimEndMs }: VideoMessage,
): VideoPart | null {
  const start = Math.min(Math.max(0, (trimStartMs ?? 0) / 1000), seconds)
  const end = trimEndMs === null ? seconds : Math.min(Math.max(start, trimEndMs / 1000), seconds)
  return width > 0 && height > 0 ? { start, end, width, height } : null
}
