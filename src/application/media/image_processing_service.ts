import type { Result } from '@/core/errors/result'
import type { FilePath } from '@/domain/media/file_path'

export interface FrameSize {
  readonly width: number
  readonly height: number
}

/** A picture as it is sent, with a blurred preview that is shown while it loads. */
export interface ProcessedImage extends FrameSize {
  readonly bytes: Uint8Array
  readonly blurHash: string
}

export abstract class ImageProcessingService {
  /** Converts a picture if this browser cannot show it fast. Fails if it is no picture or too large, for example. */
  abstract makeShowable(picture: Blob): Promise<Result<Blob>>
  /**
   * Whether a received file is a picture for which this device has enough memory: a small file can decompress to
   * gigabytes. `fileKey` is null for a file that is not encrypted.
   */
  abstract isShowable(path: FilePath, fileKey: string | null): Promise<boolean>
  /** Returns null if the size cannot be read. */
  abstract readImageFrameSize(path: FilePath): Promise<FrameSize | null>
  /** Returns the picture in a format that every browser can show, and no larger than a chat needs. */
  abstract processImage(path: FilePath): Promise<Result<ProcessedImage>>
  abstract encodeBlurHash(picture: Blob): Promise<string>
}
