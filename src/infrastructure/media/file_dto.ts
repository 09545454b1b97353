import { anyText, boolean, dateTime, integer, list, number, object, text } from '@/core/json/json_reader'
import type { FileMetadata } from '@/domain/media/file_metadata'
import type { PublicImage, PublicImageVariant } from '@/domain/media/public_image'
import type { InitiatedUpload, PartUploadUrl, UploadStatus } from '@/domain/media/upload'

export const readPartUploadUrl = object<PartUploadUrl>((field) => {
  field('expiresAt', dateTime)
  return { partNumber: field('partNumber', integer), uploadUrl: field('uploadUrl', text) }
})

export const readInitiatedUpload = object<InitiatedUpload>((field) => ({
  fileId: field('fileId', text),
  uploadSessionId: field('uploadSessionId', text, null),
  filePath: field('filePath', text, null),
  uploadType: field('uploadType', text),
  chunkSize: field('chunkSize', integer),
  totalParts: field('totalParts', integer),
  uploadUrls: field('uploadUrls', list(readPartUploadUrl)),
}))

export const readUploadStatus = object<UploadStatus>((field) => {
  for (const count of ['uploadedParts', 'uploadedBytes', 'totalBytes', 'progressPercentage']) {
    field(count, number)
  }
  return {
    fileId: field('fileId', text),
    status: field('status', text),
    totalParts: field('totalParts', integer),
    chunkSize: field('chunkSize', integer),
    completedParts: field('completedParts', list(integer), []),
  }
})

/** Checks the answer to a completed upload. None of its values is needed. */
export const readCompletedUpload = object<void>((field) => {
  for (const name of ['fileId', 'downloadUrl', 'eTag']) field(name, text)
  field('completedAt', dateTime)
})

export const readFileMetadata = object<FileMetadata>((field) => {
  for (const name of ['fileId', 'fileName', 'mimeType']) field(name, text)
  field('isPublic', boolean)
  field('createdAt', dateTime)
  return {
    size: field('size', integer),
    ownerId: field('ownerId', anyText),
    eTag: field('eTag', text),
    downloadUrl: field('downloadUrl', text, null),
  }
})

const readPublicImage = object<PublicImage>((field) => ({
  fileId: field('fileId', text),
  refreshAfterUtc: field('refreshAfterUtc', dateTime),
  variants: field(
    'variants',
    list(
      object<PublicImageVariant>((variant) => ({
        width: variant('width', integer),
        height: variant('height', integer),
        format: variant('format', text),
        url: variant('url', text),
      })),
    ),
  ),
}))

/** Contains null for each file without a public image. */
export const readPublicImages = list(object((field) => field('image', readPublicImage, null)))

/** Reads a token with which an account can read the file of a message. */
export const readFileAccessToken = object<string>((field) => {
  field('expiresIn', integer)
  return field('accessToken', text)
})
