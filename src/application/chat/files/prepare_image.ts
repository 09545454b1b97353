import type { MediaPreparation } from '@/application/media/media_preparation'
import { type Result, success } from '@/core/errors/result'
import type { ImageMessage } from '@/domain/media/media_message'
import type { MessageFileUpload } from './message_file_upload'

export async function prepareImage(
  media: ImageMessage,
  upload: MessageFileUpload,
  preparation: MediaPreparation,
): Promise<Result<ImageMessage>> {
  const { path: output, source } = upload
  const { files } = upload.services
  const isProcessed = media.size > 0 && media.blurHash !== ''
  if (isProcessed && (await files.exists(output))) {
    await files.delete(source)
    return success(media)
  }
  const prepared = await preparation.prepareImage({ source, output }, (image) =>
    upload.save({ ...media, ...image }),
  )
  if (prepared.ok) upload.tellRevised()
  return prepared
}
