import { type Result, success } from '@/core/errors/result'
import { userFilePath } from '@/domain/media/file_path'
import type { VideoMessage } from '@/domain/media/media_message'
import type { MessageFileUpload } from './message_file_upload'

/** The picture of a video arrives before the video does: with that the message goes, and names both. */
export async function sendThumbnail(
  media: VideoMessage,
  upload: MessageFileUpload,
): Promise<Result<VideoMessage>> {
  const { encryptionType, ttlSeconds } = upload.payload
  const name = media.thumbnailOriginalUniqueName
  const path = name && userFilePath(upload.ownerId, 'image', name)
  // What is to disappear soon should not leave a picture with the service.
  const isSecret = encryptionType === 'e2ee' && ttlSeconds !== null && ttlSeconds > 0
  if (isSecret || !path || !(await upload.services.files.exists(path))) return success(media)

  const sealed = await upload.seal(
    path,
    media,
    media.thumbnailFileKey,
    (thumbnailFileKey, thumbnailSize) => ({
      ...media,
      thumbnailFileKey,
      thumbnailSize,
    }),
  )
  if (!sealed.ok) return sealed
  const described = sealed.value
  return upload.send(
    {
      path,
      type: 'image',
      name,
      mimeType: described.thumbnailMimeType,
      size: described.thumbnailSize,
      fileId: described.thumbnailFileId,
      uploadSessionId: described.thumbnailUploadSessionId,
      isAnnounced: false,
    },
    described,
    (thumbnailFileId, thumbnailUploadSessionId) => ({
      ...described,
      thumbnailFileId,
      thumbnailUploadSessionId,
      thumbnailIsPublic: false,
    }),
  )
}
