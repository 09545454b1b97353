import { integer, object, text } from '@/core/json/json_reader'
import type { ProfileImage } from '@/domain/profile/user_profile'

export const readProfileImage = object<ProfileImage>((field) => ({
  fileId: field('file_id', text),
  filePath: field('file_path', text),
  totalSize: field('total_size', integer),
  mimeType: field('mime_type', text),
  blurHash: field('blur_hash', text),
}))

export function profileImageToJson(image: ProfileImage): Record<string, unknown> {
  return {
    file_id: image.fileId,
    file_path: image.filePath,
    total_size: image.totalSize,
    mime_type: image.mimeType,
    blur_hash: image.blurHash,
  }
}
