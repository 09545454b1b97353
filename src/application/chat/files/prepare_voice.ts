import { ValidationFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import type { VoiceMessage } from '@/domain/media/media_message'
import type { MessageFileUpload } from './message_file_upload'

/** Moves the recording to its final path, unchanged. */
export async function prepareVoice(
  media: VoiceMessage,
  upload: MessageFileUpload,
): Promise<Result<VoiceMessage>> {
  const { path, source } = upload
  const { files } = upload.services
  if (await files.exists(path)) await files.delete(source)
  else if (await files.exists(source)) await files.rename(source, path)
  else return failed(new ValidationFailure('errors.media_source_missing'))
  const size = await files.size(path)
  if (size === 0) {
    await files.delete(path)
    return failed(new ValidationFailure('errors.file_empty'))
  }
  return size === media.size ? success(media) : upload.save({ ...media, size })
}
