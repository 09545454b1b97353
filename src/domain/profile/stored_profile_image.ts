import { integer, object, text } from '@/core/json/json_reader'
import type { ProfileImage } from './user_profile'

/** A photo as this device stores it, which is not how the service sends it. */
export const readStoredProfileImage = object<ProfileImage>((field) => ({
  fileId: field('fileId', text),
  filePath: field('filePath', text),
  totalSize: field('totalSize', integer),
  mimeType: field('mimeType', text),
  blurHash: field('blurHash', text),
}))
