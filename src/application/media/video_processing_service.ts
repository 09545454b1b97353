import type { FilePath } from '@/domain/media/file_path'
import type { VideoMetadata } from '@/domain/media/video_plan'

export interface VideoRequest {
  readonly source: FilePath
  readonly output: FilePath
  /** The part to keep, in seconds. `end` is null for the end of the video. */
  readonly start: number
  readonly end: number | null
  readonly signal: AbortSignal
  /** From 0 to 1. */
  readonly onProgress: (fraction: number) => void
}

export class UnsupportedVideoFormatException extends Error {
  override readonly name = 'UnsupportedVideoFormatException'
}

/** This browser cannot convert the sound of the video, which must not be lost. */
export class VideoSoundLostException extends Error {
  override readonly name = 'VideoSoundLostException'
}

/** The video would be too large even at the lowest quality. */
export class VideoEncodingBudgetExceededException extends Error {
  override readonly name = 'VideoEncodingBudgetExceededException'
}

export abstract class VideoProcessingService {
  abstract probe(video: Blob): Promise<VideoMetadata>
  /**
   * Whether a received file is a video, or a voice recording without any pictures, for which this device has enough
   * memory. `fileKey` is null for a file that is not encrypted.
   */
  abstract isPlayable(path: FilePath, fileKey: string | null, type: 'video' | 'voice'): Promise<boolean>
  /**
   * Converts the part to an MP4 that every device can play, one video at a time. Throws, for example, one of the
   * exceptions above, or the signal's reason if it was cancelled. There is no output file then.
   */
  abstract normalizeToMp4(request: VideoRequest): Promise<VideoMetadata>
  /** Yields the pictures at these seconds as JPEGs, each when it is ready; null for a second without a picture. */
  abstract drawFrames(
    video: Blob,
    seconds: readonly number[],
    longestSide: number,
  ): AsyncIterable<Blob | null>
}
