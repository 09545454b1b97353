/*
 * Turns a picked video into a stored message with a playable file, picking up where an interrupted
 * run stopped. The steps run in a fixed order: convert the chosen part, check and store its
 * description, move or delete the picked file, then try to add a preview. The message passes
 * through each step as a value, and each successful save yields the one used next. Two paths carry
 * the state on disk: the picked file at source and the finished one at path.
 */
import {
  type ProcessedVideo,
  UnsupportedVideoFormatException,
  VideoEncodingBudgetExceededException,
  type VideoProcessingService,
} from '@/application/abstractions/video_processing_service'
import { FileTooLargeFailure, UnknownFailure, ValidationFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import { largestUpload } from '@/domain/constants/file_limits'
import { selectedDuration, type VideoMessage, withNewBytes } from '@/domain/entities/media/media_message'
import type { MessageFileUpload } from './message_file_upload'
import { phaseReporter } from './phase_reporter'
import type { VideoPreviews } from './video_preview'

const shortestVideo = 3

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
  // Width, height and size are saved before the picked file is touched. If a run stopped after
  // that save, either the output is at path and only the leftover source has to go, or path is
  // missing and the processing runs again from source.
  if (isProcessed && (await files.exists(path))) {
    await files.delete(source)
    return success(media.fileKey === null ? await withPreview(media, upload, previews) : media)
  }
  if (!(await files.exists(source))) return failed(new ValidationFailure('errors.media_source_missing'))
  // An abort at this point is no failure: the message goes back unchanged and the picked file
  // stays.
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
): Promise<Result<ProcessedVideo>> {
  const { path, source, signal, services } = upload
  const duration = selectedDuration(media)
  try {
    // The trim marks are divided by 1000, so 1500 becomes 1.5. A missing start counts as 0, but a
    // missing end stays null.
    const processed = await videos.normalizeToMp4({
      source,
      output: path,
      mimeType: media.mimeType,
      displayName: media.displayName || media.originalUniqueName,
      start: (media.trimStartMs ?? 0) / 1000,
      end: media.trimEndMs === null ? null : media.trimEndMs / 1000,
      duration,
      signal,
      onWaiting: () => services.reporter.report(upload.messageId, { stage: 'preparing' }),
      onProgress: phaseReporter(upload, 'encoding'),
    })
    return success(processed)
  } catch (error) {
    await services.files.delete(path)
    if (error instanceof VideoEncodingBudgetExceededException) {
      return failed(new ValidationFailure('errors.video_too_long'))
    }
    // Only an unsupported format costs the picked file, since another try would end the same way.
    // After the other errors it stays for a retry.
    if (error instanceof UnsupportedVideoFormatException) {
      await services.files.delete(source)
      return failed(new ValidationFailure('errors.video_load_failed'))
    }
    return failed(new UnknownFailure(undefined, `Video processing failed: ${error}`))
  }
}

/** The description is stored before the picked file goes: an interruption in between only costs the processing. */
async function accept(
  media: VideoMessage,
  upload: MessageFileUpload,
  { metadata, isSource }: ProcessedVideo,
): Promise<Result<VideoMessage>> {
  const { path, source } = upload
  const { files } = upload.services
  const size = await files.size(isSource ? source : path)
  // A reported duration of 0 falls back to the selected one without its fraction: 2.9 becomes 2
  // and is refused as too short. If that is 0 as well, the length check is skipped.
  const duration = metadata.durationSeconds || Math.trunc(selectedDuration(media))
  const refusal =
    size === 0
      ? new ValidationFailure('errors.file_empty')
      : duration > 0 && duration < shortestVideo
        ? new ValidationFailure('errors.video_too_short')
        : size > largestUpload
          ? new FileTooLargeFailure()
          : null
  const frame = media.width > 0 && media.height > 0 ? media : metadata
  const saved = refusal
    ? failed(refusal)
    : await upload.save({
        ...withNewBytes(media),
        width: frame.width,
        height: frame.height,
        duration,
        size,
        mimeType: isSource ? (metadata.mimeType ?? media.mimeType) : 'video/mp4',
      })
  // After a refusal or a failed save only the converted output is deleted. If the source was
  // usable as it is, there is no separate output to remove.
  if (!saved.ok) {
    if (!isSource) await files.delete(path)
    return saved
  }
  if (isSource) await files.rename(source, path)
  else await files.delete(source)
  return saved
}

/** A video goes without a picture rather than not at all. */
async function withPreview(
  media: VideoMessage,
  upload: MessageFileUpload,
  previews: VideoPreviews,
): Promise<VideoMessage> {
  // Counted from the start of the finished file, not by the trim marks of the picked one. An
  // unknown duration of 0 leaves the end open.
  const part = { start: 0, end: media.duration || null }
  const preview = await previews.complete(upload.ownerId, upload.path, media, part).catch(() => null)
  const saved = preview && (await upload.save({ ...media, ...preview }))
  if (!saved?.ok) return media
  upload.tellRevised()
  return saved.value
}
