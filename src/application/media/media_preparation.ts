import { UnknownFailure, ValidationFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import type { FilePath } from '@/domain/media/file_path'
import { isLongEnough, type VideoMetadata } from '@/domain/media/video_plan'
import type { PrivateFiles } from '@/platform/files/private_files'
import type { ImageProcessingService, ProcessedImage } from './image_processing_service'
import {
  UnsupportedVideoFormatException,
  VideoEncodingBudgetExceededException,
  type VideoProcessingService,
  type VideoRequest,
  VideoSoundLostException,
} from './video_processing_service'

export interface PreparedImage extends Omit<ProcessedImage, 'bytes'> {
  readonly size: number
}

/** Stores the description of a prepared file, with which the work can continue after an interruption. */
type Note<Prepared, Noted> = (prepared: Prepared) => Promise<Result<Noted>>

const longestPictureSide = 512

/**
 * Converts picked pictures and videos to formats that every device can open. The picked file is deleted only after the
 * result has been noted. So it survives every failure, and the work can be repeated after an interruption.
 */
export class MediaPreparation {
  constructor(
    private readonly files: PrivateFiles,
    /** Both services load much code, so they are created when the first picture or video needs them. */
    private readonly images: () => ImageProcessingService,
    private readonly videos: () => VideoProcessingService,
  ) {}

  async prepareImage<Noted>(
    { source, output }: Pick<VideoRequest, 'source' | 'output'>,
    note: Note<PreparedImage, Noted>,
  ): Promise<Result<Noted>> {
    if (!(await this.files.exists(source))) return sourceMissing()
    const processed = await this.images().processImage(source)
    if (!processed.ok) return processed
    const { bytes, ...image } = processed.value
    await this.files.write(output, bytes)
    return this.settle({ source, output }, await note({ ...image, size: bytes.length }))
  }

  /** Also returns a failure if the request was cancelled. The user need not be told of that. */
  async prepareVideo<Noted>(request: VideoRequest, note: Note<VideoMetadata, Noted>): Promise<Result<Noted>> {
    if (!(await this.files.exists(request.source))) return sourceMissing()
    const converted = await this.convert(request)
    if (!converted.ok) return converted
    const isAccepted = isLongEnough(converted.value.seconds)
    return this.settle(
      request,
      isAccepted ? await note(converted.value) : failed(new ValidationFailure('errors.video_too_short')),
    )
  }

  /** Returns the preview picture of a video, taken from the part between `start` and `end`. */
  async drawPicture(video: FilePath, start: number, end: number | null): Promise<Blob> {
    const content = await this.files.readBlob(video)
    const pictures = this.videos().drawFrames(content, pictureSeconds(start, end), longestPictureSide)
    for await (const picture of pictures) if (picture) return picture
    throw new Error('Could not extract a video frame inside the sent range.')
  }

  private async settle<Noted>(
    { source, output }: Pick<VideoRequest, 'source' | 'output'>,
    noted: Result<Noted>,
  ): Promise<Result<Noted>> {
    // If the result was not noted, the new file is deleted: the next attempt would not use it anyway.
    await this.files.delete(noted.ok ? source : output)
    return noted
  }

  private async convert(request: VideoRequest): Promise<Result<VideoMetadata>> {
    try {
      return success(await this.videos().normalizeToMp4(request))
    } catch (error) {
      await this.files.delete(request.output)
      if (error instanceof VideoEncodingBudgetExceededException) {
        return failed(new ValidationFailure('errors.video_too_long'))
      }
      if (error instanceof VideoSoundLostException) {
        return failed(new ValidationFailure('errors.video_sound_lost'))
      }
      if (error instanceof UnsupportedVideoFormatException) {
        return failed(new ValidationFailure('errors.video_load_failed'))
      }
      if (request.signal.aborted) return failed(new UnknownFailure())
      throw error
    }
  }
}

function sourceMissing() {
  return failed(new ValidationFailure('errors.media_source_missing'))
}

/** The seconds at which to look for a preview: 1 s into the part, as many videos begin dark, but never outside. */
function pictureSeconds(start: number, end: number | null): number[] {
  const first = Math.max(0, start)
  const later = end === null ? first + 1 : Math.min(first + 1, Math.max(first, end - 0.1))
  return later === first ? [first] : [later, first]
}
