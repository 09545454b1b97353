import {
  UnsupportedVideoFormatException,
  VideoEncodingBudgetExceededException,
  type VideoProcessingService,
} from '@/application/media/video_processing_service'
import { UnknownFailure, ValidationFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import { type VideoMessage, withNewBytes } from '@/domain/media/media_message'
import { isLongEnough, type VideoMetadata } from '@/domain/media/video_plan'
import type { MessageFileUpload } from './message_file_upload'
import { phaseReporter } from './phase_reporter'
import type { VideoPreviews } from './video_preview'

/** Brings the chosen part into a form that everybody can play. What the user has picked survives every refusal. */
export async function prepareVideo(
  media: VideoMessage,
  upload: MessageFileUpload,
  videos: VideoProcessingService,
  previews: VideoPreviews,
): Promise<Result<VideoMessage>> {
  const { path, source } = upload
  const { files } = upload.services
  const isProcessed = media.size > 0 && media.width > 0 && media.height > 0
  if (isProcessed && (await files.exists(path))) {
    await files.delete(source)
    return success(media.fileKey === null ? await withPreview(media, upload, previews) : media)
  }
  if (!(await files.exists(source))) return failed(new ValidationFailure('errors.media_source_missing'))
  if (upload.signal.aborted) return success(media)
  const processed = await process(media, upload, videos)
  if (!processed.ok) return processed
  const accepted = await accept(media, upload, processed.value)
  return accepted.ok ? success(await withPreview(accepted.value, upload, previews)) : accepted
}

async function process(
  media: VideoMessage,
  upload: MessageFileUpload,
  videos: VideoProcessingService,
): Promise<Result<VideoMetadata>> {
  const { path, source, signal, services } = upload
  try {
    const processed = await videos.normalizeToMp4({
      source,
      output: path,
      start: (media.trimStartMs ?? 0) / 1000,
      end: media.trimEndMs === null ? null : media.trimEndMs / 1000,
      signal,
      onProgress: phaseReporter(upload, 'encoding'),
    })
    return success(processed)
  } catch (error) {
    await services.files.delete(path)
    if (error instanceof VideoEncodingBudgetExceededException) {
      return failed(new ValidationFailure('errors.video_too_long'))
    }
    if (error instanceof UnsupportedVideoFormatException) {
      await services.files.delete(source)
      return failed(new ValidationFailure('errors.video_load_failed'))
    }
    // The upload sees by itself that it was cancelled.
    if (signal.aborted) return failed(new UnknownFailure())
    throw error
  }
}

/** The description is stored before the picked file goes: an interruption in between only costs the processing. */
async function accept(
  media: VideoMessage,
  upload: MessageFileUpload,
  { width, height, seconds, size }: VideoMetadata,
): Promise<Result<VideoMessage>> {
  const { path, source, services } = upload
  const duration = Math.round(seconds)
  const saved = isLongEnough(seconds)
    ? await upload.save({ ...withNewBytes(media), width, height, duration, size, mimeType: 'video/mp4' })
    : failed(new ValidationFailure('errors.video_too_short'))
  await services.files.delete(saved.ok ? source : path)
  return saved
}

/** A video goes without a picture rather than not at all. */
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
