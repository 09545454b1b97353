import type { MediaPreparation } from '@/application/media/media_preparation'
import { steadyProgress } from '@/application/media/steady_progress'
import { type Result, success } from '@/core/errors/result'
import { type VideoMessage, withNewBytes } from '@/domain/media/media_message'
import type { MessageFileUpload } from './message_file_upload'
import type { VideoPreviews } from './video_preview'

/** Converts the selected part of the video to a format that every device can play. */
export async function prepareVideo(
  media: VideoMessage,
  upload: MessageFileUpload,
  preparation: MediaPreparation,
  previews: VideoPreviews,
): Promise<Result<VideoMessage>> {
  const { path: output, source, signal } = upload
  const { files } = upload.services
  const isProcessed = media.size > 0 && media.width > 0 && media.height > 0
  if (isProcessed && (await files.exists(output))) {
    await files.delete(source)
    return success(media.fileKey === null ? await withPreview(media, upload, previews) : media)
  }
  if (signal.aborted) return success(media)
  const prepared = await preparation.prepareVideo(
    {
      source,
      output,
      start: (media.trimStartMs ?? 0) / 1000,
      end: media.trimEndMs === null ? null : media.trimEndMs / 1000,
      signal,
      onProgress: steadyProgress((fraction) => upload.report({ stage: 'encoding', fraction })),
    },
    ({ width, height, seconds, size }) =>
      upload.save({
        ...withNewBytes(media),
        width,
        height,
        duration: Math.round(seconds),
        size,
        mimeType: 'video/mp4',
      }),
  )
  if (prepared.ok) return success(await withPreview(prepared.value, upload, previews))
  // A video that cannot be read will not be readable at the next try either.
  if (prepared.failure.messageKey === 'errors.video_load_failed') await files.delete(source)
  return prepared
}

/** Adds a thumbnail. If that fails, the video is sent without one. */
async function withPreview(
  media: VideoMessage,
  upload: MessageFileUpload,
  previews: VideoPreviews,
): Promise<VideoMessage> {
  const part = { start: 0, end: media.duration || null }
  const saved = await previews
    .complete(upload.ownerId, upload.path, media, part, (preview) => upload.save({ ...media, ...preview }))
    .catch(() => null)
  if (!saved?.ok) return media
  upload.tellRevised()
  return saved.value
}
