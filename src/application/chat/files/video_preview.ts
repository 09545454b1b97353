import type { Result } from '@/core/errors/result'
import { createUniqueName, type FilePath, userFilePath } from '@/domain/media/file_path'
import type { VideoMessage } from '@/domain/media/media_message'
import type { MessageFileServices } from './message_file_services'

/** The thumbnail of a video, and the blurred placeholder that is shown while the thumbnail loads. */
export type VideoPreview = Pick<
  VideoMessage,
  'blurHash' | 'thumbnailOriginalUniqueName' | 'thumbnailMimeType' | 'thumbnailSize' | 'thumbnailFileKey'
>

export class VideoPreviews {
  constructor(
    private readonly services: Pick<MessageFileServices, 'files' | 'encryption' | 'images' | 'preparation'>,
  ) {}

  /** Creates and saves a missing preview of the part [start, end) that is sent. Returns null if nothing is missing. */
  async complete<Saved>(
    ownerId: string,
    video: FilePath,
    media: VideoMessage,
    { start, end }: { start: number; end: number | null },
    save: (preview: VideoPreview) => Promise<Result<Saved>>,
  ): Promise<Result<Saved> | null> {
    if (media.blurHash !== '' && (await this.findThumbnail(ownerId, media))) return null
    const { encryption, preparation } = this.services
    const name = media.thumbnailOriginalUniqueName || createUniqueName('video_thumb.jpg')
    const path = userFilePath(ownerId, 'image', name)
    if (path === null) return null
    const key = encryption.generateFileKey()
    const named = {
      blurHash: media.blurHash,
      thumbnailOriginalUniqueName: name,
      thumbnailMimeType: 'image/jpeg',
      thumbnailSize: 0,
      thumbnailFileKey: key,
    }
    // The name is saved before the file is written: a file that no message names would not be deleted with the message.
    const noted = await save(named)
    if (!noted.ok) return noted
    const picture = await preparation.drawPicture(video, start, end)
    const thumbnailSize = await encryption.write(path, picture, key)
    return save({ ...named, thumbnailSize, blurHash: await this.services.images().encodeBlurHash(picture) })
  }

  /** Returns the path of the thumbnail; null if the video has none, or if the file is not on this device. */
  async findThumbnail(
    ownerId: string,
    { thumbnailOriginalUniqueName: name, thumbnailSize, thumbnailFileKey }: VideoMessage,
  ): Promise<FilePath | null> {
    const path = name && thumbnailFileKey && thumbnailSize > 0 ? userFilePath(ownerId, 'image', name) : null
    return path && (await this.services.files.exists(path)) ? path : null
  }
}
