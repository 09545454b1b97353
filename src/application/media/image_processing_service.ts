import type { Result } from '@/core/errors/result'
import type { FilePath } from '@/domain/media/file_path'

export interface FrameSize {
  readonly width: number
  readonly height: number
}

/** A picture as it is sent, with what stands in its place while it loads. */
export interface ProcessedImage extends FrameSize {
  readonly bytes: Uint8Array
  readonly blurHash: string
}

export abstract class ImageProcessingService {
  /** A picked picture in a form that this browser can show; refuses what is none, or would take too much memory. */
  abstract makeShowable(picture: Blob): Promise<Result<Blob>>
  /**
   * Whether what somebody has sent is a picture that this device has room for: a small file can unfold to gigabytes. A
   * sealed one needs its key.
   */
  abstract isShowable(path: FilePath, fileKey: string | null): Promise<boolean>
  /** From the first bytes of the file alone; null when they tell nothing. */
  abstract readImageFrameSize(path: FilePath): Promise<FrameSize | null>
  /** A picture that every browser shows and that is no larger than a chat needs. */
  abstract processImage(path: FilePath): Promise<Result<ProcessedImage>>
  abstract encodeBlurHash(picture: Blob): Promise<string>
}
