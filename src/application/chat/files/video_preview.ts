import type { Result } from '@/core/errors/result'
import { createUniqueName, type FilePath, userFilePath } from '@/domain/media/file_path'
import type { VideoMessage } from '@/domain/media/media_message'
import type { MessageFileServices } from './message_file_services'

/** The picture that stands in a video's place, and what stands in its own place while it loads. */
export type VideoPreview = Pick<
  VideoMessage,
  'blurHash' | 'thumbnailOriginalUniqueName' | 'thumbnailMimeType' | 'thumbnailSize'
>

const longestSide = 512

export class VideoPreviews {
  constructor(private readonly services: Pick<MessageFileServices, 'files' | 'images' | 'videos'>) {}

  /** Makes what is missing from the part [start, end) that is sent, and has it saved; null when nothing is missing. */
  async complete<Saved>(
    ownerId: string,
    video: FilePath,
    media: VideoMessage,
    { start, end }: { start: number; end: number | null },
    save: (preview: VideoPreview) => Promise<Result<Saved>>,
  ): Promise<Result<Saved> | null> {
    const known = await this.findThumbnail(ownerId, media)
    if (known && media.blurHash !== '') return null
    const name = known ? (media.thumbnailOriginalUniqueName ?? '') : createUniqueName('video_thumb.jpg')
    const path = known ?? userFilePath(ownerId, 'image', name)
    if (path === null) return null
    let isNamed = known !== null
    try {
      const thumbnailSize = known ? media.thumbnailSize : await this.writeThumbnail(path, video, start, end)
      const saved = await save({
        blurHash: await this.services.images().encodeBlurHash(path),
        thumbnailOriginalUniqueName: name,
        thumbnailMimeType: known ? media.thumbnailMimeType : 'image/jpeg',
        thumbnailSize,
      })
      isNamed ||= saved.ok
      return saved
    } finally {
      // The message may have been removed meanwhile: what no message names, nobody would ever delete.
      if (!isNamed) await this.services.files.delete(path)
    }
  }

  /** Null when the video has none, or its file is not there. */
  async findThumbnail(
    ownerId: string,
    { thumbnailOriginalUniqueName: name, thumbnailSize }: VideoMessage,
  ): Promise<FilePath | null> {
    const path = name && thumbnailSize > 0 ? userFilePath(ownerId, 'image', name) : null
    return path && (await this.services.files.exists(path)) ? path : null
  }

  private async writeThumbnail(
    path: FilePath,
    video: FilePath,
    start: number,
    end: number | null,
  ): Promise<number> {
    const { files, videos } = this.services
    const content = await files.readBlob(video)
    for await (const picture of videos().drawFrames(content, thumbnailSeconds(start, end), longestSide)) {
      if (!picture) continue
      await files.write(path, picture)
      return picture.size
    }
    throw new Error('Could not extract a video frame inside the sent range.')
  }
}

/** A second into the part, because many videos begin in the dark, but never outside of it. */
function thumbnailSeconds(start: number, end: number | null): number[] {
  const first = Math.max(0, start)
  const later = end === null ? first + 1 : Math.min(first + 1, Math.max(first, end - 0.1))
  return later === first ? [first] : [later, first]
}
