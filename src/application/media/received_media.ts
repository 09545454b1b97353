import type { FilePath } from '@/domain/media/file_path'
import type { FileType } from '@/domain/media/file_type'
import type { ImageProcessingService } from './image_processing_service'
import type { VideoProcessingService } from './video_processing_service'

export interface MediaReaders {
  readonly images: () => Pick<ImageProcessingService, 'isShowable'>
  readonly videos: () => Pick<VideoProcessingService, 'isPlayable'>
}

/**
 * Checks a downloaded file before it is moved to its path: it must be of the type that its sender has stated, and must
 * not decompress to gigabytes. So, for example, a video that was sent as a voice message is refused.
 */
export async function isShowable(
  { images, videos }: MediaReaders,
  type: FileType,
  file: FilePath,
  fileKey: string | null,
): Promise<boolean> {
  if (type === 'image') return images().isShowable(file, fileKey)
  return (type === 'video' || type === 'voice') && videos().isPlayable(file, fileKey, type)
}
