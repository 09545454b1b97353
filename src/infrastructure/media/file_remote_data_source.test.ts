import { it } from 'vitest'
import { type ClientCase, fakeService } from '@/infrastructure/http/test/fake_service'
import { FileRemoteDataSource } from './file_remote_data_source'

const { http, check } = fakeService()
const files = new FileRemoteDataSource(http)

const at = '2025-01-02T03:04:05.000Z'
const part = { partNumber: 1, uploadUrl: 'https://store.example/1?signature=s' }
const parts = { urlCount: 2, startFromPart: 3 }
const picture = { fileId: 'f1', refreshAfterUtc: at, variants: [] }
const request = {
  fileName: 'a.jpg',
  ttlSeconds: null,
  mimeType: 'image/jpeg',
  fileSize: 9,
  isPublic: false,
}
const progress = { uploadedParts: 1, uploadedBytes: 5, totalBytes: 9, progressPercentage: 55.5 }
const status = { fileId: 'f1', status: 'uploading', totalParts: 2, chunkSize: 5 }

it.each<ClientCase>([
  {
    call: () => files.initiateUpload(request),
    request: 'POST /file/api/Files/InitiateUpload',
    body: { ...request, extraMetadataJson: '{}' },
    answer: {
      fileId: 'f1',
      uploadType: 'single',
      chunkSize: 5.9,
      totalParts: 1,
      uploadUrls: [{ ...part, expiresAt: at }],
    },
    result: {
      fileId: 'f1',
      uploadSessionId: null,
      filePath: null,
      uploadType: 'single',
      chunkSize: 5,
      totalParts: 1,
      uploadUrls: [part],
    },
  },
  {
    call: () => files.getUploadUrls({ fileId: 'f1', uploadSessionId: null }, parts),
    request: 'POST /file/api/Files/GetUploadUrls',
    body: { fileId: 'f1', uploadSessionId: null, ...parts },
    answer: [],
    result: [],
  },
  {
    call: () => files.getUploadStatus({ fileId: 'f1', uploadSessionId: null }),
    request: 'GET /file/api/Files/GetUploadStatus/f1',
    answer: { ...status, ...progress, completedParts: null },
    result: { ...status, completedParts: [] },
  },
  {
    call: () => files.getUploadStatus({ fileId: 'f1', uploadSessionId: 's1' }),
    request: 'GET /file/api/Files/GetUploadStatus/f1?uploadSessionId=s1',
    answer: [status],
    error: "Response doesn't contain valid JSON object",
  },
  {
    call: () => files.completeUpload({ fileId: 'f1', uploadSessionId: null }, 2),
    request: 'POST /file/api/Files/CompleteUpload',
    body: { fileId: 'f1', totalParts: 2 },
    answer: { fileId: 'f1', downloadUrl: 'https://store.example/f1', eTag: 'e1' },
    error: "completedAt doesn't contain a date",
  },
  {
    call: () => files.abortUpload({ fileId: 'f1', uploadSessionId: 's1' }),
    request: 'DELETE /file/api/Files/AbortUpload/f1/s1',
    status: 204,
  },
  {
    call: () => files.getFileMetadata('f1'),
    request: 'GET /file/api/Files/GetFileMetadata/f1',
    status: 404,
    error: 'errors.file_gone',
  },
  {
    call: () => files.download(`${location.origin}/contents/empty`, { rangeStart: 0 }).next(),
    request: 'GET /contents/empty',
    anonymous: true,
    status: 416,
    error: 'errors.file_damaged',
  },
  {
    call: () => files.getPublicImages(['f1', 'f2']),
    request: 'POST /file/api/Files/GetPublicImageVariants',
    anonymous: true,
    body: { fileIds: ['f1', 'f2'] },
    answer: [{ image: picture }, { image: { ...picture, fileId: 'f3' } }, { image: null }, {}],
    result: new Map([['f1', { ...picture, refreshAfterUtc: new Date(at) }]]),
  },
])('$request', check)
