import { type Result, success } from '@/core/errors/result'
import type { VideoMessage } from '@/domain/media/media_message'
import type { MessageFileUpload } from './message_file_upload'
import type { VideoPreviews } from './video_preview'

/** Uploads a video's thumbnail, before the video: the message names both, and is sent once the video has arrived. */
export async function sendThumbnail(
  media: VideoMessage,
  upload: MessageFileUpload,
  previews: VideoPreviews,
): Promise<Result<VideoMessage>> {
  const { encryptionType, ttlSeconds } = upload.payload
  const { thumbnailOriginalUniqueName: name } = media
  // A timed message should not leave a picture on the service.
  const isSecret = encryptionType === 'e2ee' && ttlSeconds !== null && ttlSeconds > 0
  const path = isSecret ? null : await previews.findThumbnail(upload.ownerId, media)
  if (!path || !name) return success(media)
  return upload.send(
    {
      path,
      type: 'image',
      name,
      mimeType: media.thumbnailMimeType,
      size: media.thumbnailSize,
      fileId: media.thumbnailFileId,
      uploadSessionId: media.thumbnailUploadSessionId,
      isAnnounced: false,
    },
    media,
    ({ fileId, uploadSessionId }) => ({
      ...media,
      thumbnailFileId: fileId,
      thumbnailUploadSessionId: uploadSessionId,
      thumbnailIsPublic: false,
    }),
  )
}
