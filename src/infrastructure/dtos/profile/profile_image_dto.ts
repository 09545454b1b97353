import { integer, object, text } from '@/core/json/json_reader'

/** One photo of a profile: its uploaded file, and what to show until it is loaded. */
export interface ProfileImageDto {
  fileId: string
  filePath: string
  totalSize: number
  mimeType: string
  blurHash: string
}

export const readProfileImage = object<ProfileImageDto>((field) => ({
  fileId: field('file_id', text),
  filePath: field('file_path', text),
  totalSize: field('total_size', integer),
  mimeType: field('mime_type', text),
  blurHash: field('blur_hash', text),
}))

export function profileImageToJson(image: ProfileImageDto): Record<string, unknown> {
  return {
    file_id: image.fileId,
    file_path: image.filePath,
    total_size: image.totalSize,
    mime_type: image.mimeType,
    blur_hash: image.blurHash,
  }
}
