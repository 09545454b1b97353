import type { FilePath } from '@/domain/media/file_path'
import type { VideoMetadata } from '@/domain/media/video_plan'

export interface VideoRequest {
  readonly source: FilePath
  readonly output: FilePath
  /** The part that is wanted, in seconds; null for an open end. */
  readonly start: number
  readonly end: number | null
  readonly signal: AbortSignal
  /** From 0 to 1. */
  readonly onProgress: (fraction: number) => void
}

export class UnsupportedVideoFormatException extends Error {
  override readonly name = 'UnsupportedVideoFormatException'
}

/** This browser cannot convert its sound, and without that it would be another video. */
export class VideoSoundLostException extends Error {
  override readonly name = 'VideoSoundLostException'
}

/** However little room each second is given, the video would be too large. */
export class VideoEncodingBudgetExceededException extends Error {
  override readonly name = 'VideoEncodingBudgetExceededException'
}

export abstract class VideoProcessingService {
  abstract probe(video: Blob): Promise<VideoMetadata>
  /**
   * Whether what somebody has sent is a video, or a voice without any pictures, that this device has room to play. A
   * sealed one needs its key.
   */
  abstract isPlayable(path: FilePath, fileKey: string | null, type: 'video' | 'voice'): Promise<boolean>
  /**
   * Writes the part as an MP4 that everybody can play, one video at a time. Throws one of the exceptions above, or the
   * signal's reason when it was cancelled; then there is no output.
   */
  abstract normalizeToMp4(request: VideoRequest): Promise<VideoMetadata>
  /** Pictures at these seconds as JPEGs, each when it is ready; null for a second without one. */
  abstract drawFrames(
    video: Blob,
    seconds: readonly number[],
    longestSide: number,
  ): AsyncIterable<Blob | null>
}
