import type { ImageProcessingService } from '@/application/media/image_processing_service'
import { ValidationFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import type { ImageMessage } from '@/domain/media/media_message'
import type { MessageFileUpload } from './message_file_upload'

export async function prepareImage(
  media: ImageMessage,
  upload: MessageFileUpload,
  images: ImageProcessingService,
): Promise<Result<ImageMessage>> {
  const { path, source } = upload
  const { files } = upload.services
  const isProcessed = media.size > 0 && media.blurHash !== ''
  if (isProcessed && (await files.exists(path))) {
    await files.delete(source)
    return success(media)
  }
  if (!(await files.exists(source))) return failed(new ValidationFailure('errors.media_source_missing'))
  const processed = await images.processImage(source)
  if (!processed.ok) return processed
  const { bytes, width, height, blurHash } = processed.value
  await files.write(path, bytes)
  const saved = await upload.save({ ...media, width, height, blurHash, size: bytes.length })
  // Without its description the file would pass for an unfinished one anyway.
  await files.delete(saved.ok ? source : path)
  if (saved.ok) upload.tellRevised()
  return saved
}
