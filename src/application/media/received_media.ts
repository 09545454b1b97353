import type { FilePath } from '@/domain/media/file_path'
import type { FileType } from '@/domain/media/file_type'
import type { ImageProcessingService } from './image_processing_service'
import type { VideoProcessingService } from './video_processing_service'

export interface MediaReaders {
  readonly images: () => Pick<ImageProcessingService, 'isShowable'>
  readonly videos: () => Pick<VideoProcessingService, 'isPlayable'>
}

/**
 * What every file of somebody else has to pass before it has its place on this device: it is what it is called, and
 * cannot unfold to gigabytes. Nothing that passes as one kind can be shown as another.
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
