import { type Result, success } from '@/core/errors/result'
import type { VideoMessage } from '@/domain/media/media_message'
import type { MessageFileUpload } from './message_file_upload'
import type { VideoPreviews } from './video_preview'

/** The picture of a video arrives before the video does: with that the message goes, and names both. */
export async function sendThumbnail(
  media: VideoMessage,
  upload: MessageFileUpload,
  previews: VideoPreviews,
): Promise<Result<VideoMessage>> {
  const { encryptionType, ttlSeconds } = upload.payload
  const { thumbnailOriginalUniqueName: name } = media
  // What is to disappear soon should not leave a picture with the service.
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
