import type { FilePath } from '@/domain/value_objects/files/file_path'

export interface VideoMetadata {
  /** As it is shown, whichever way the camera was held. */
  readonly width: number
  readonly height: number
  /** Rounded up; 0 when unknown. */
  readonly durationSeconds: number
  readonly mimeType: string | null
}

export interface VideoRequest {
  readonly source: FilePath
  readonly output: FilePath
  readonly mimeType: string
  readonly displayName: string
  /** The part that is wanted, in seconds; null for an open end. */
  readonly start: number
  readonly end: number | null
  /** How long that part is, as far as it is known: the longer, the less room each second has. */
  readonly duration: number
  readonly signal: AbortSignal
  /** Called again and again while other videos have their turn. */
  readonly onWaiting: () => void
  /** From 0 to 1; without a number when nobody can say. */
  readonly onProgress: (fraction?: number) => void
}

export interface ProcessedVideo {
  readonly metadata: VideoMetadata
  /** It was good as it came: there is no output. */
  readonly isSource: boolean
}

export class UnsupportedVideoFormatException extends Error {
  override readonly name = 'UnsupportedVideoFormatException'
}

/** However little room each second is given, the video would be too large. */
export class VideoEncodingBudgetExceededException extends Error {
  override readonly name = 'VideoEncodingBudgetExceededException'
}

export abstract class VideoProcessingService {
  abstract probe(path: FilePath, described: { mimeType: string; displayName: string }): Promise<VideoMetadata>
  /** Throws one of the exceptions above, or the signal's reason when it was cancelled; then there is no output. */
  abstract normalizeToMp4(request: VideoRequest): Promise<ProcessedVideo>
  /** Writes the picture at that second and answers its size in bytes; 0 when there is none. */
  abstract writeThumbnail(output: FilePath, video: FilePath, seconds: number): Promise<number>
}
