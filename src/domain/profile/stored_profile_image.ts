import { integer, object, text } from '@/core/json/json_reader'
import type { ProfileImage } from './user_profile'

/** Reads a photo as this device stores it. The service uses another format. */
export const readStoredProfileImage = object<ProfileImage>((field) => ({
  fileId: field('fileId', text),
  filePath: field('filePath', text),
  totalSize: field('totalSize', integer),
  mimeType: field('mimeType', text),
  blurHash: field('blurHash', text),
}))
