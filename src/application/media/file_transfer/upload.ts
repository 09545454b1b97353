import { ForbiddenFailure, ServerFailure, UnansweredFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import type { FileRepository } from '@/domain/media/file_repository'
import { isFinalized, type PartUploadUrl } from '@/domain/media/upload'
import type { Transfer } from './transfer'

/** The parts of a file that the service does not have yet. */
export interface Remaining {
  readonly totalParts: number
  /** Null if the whole file is sent in one request. */
  readonly chunkSize: number | null
  readonly parts: readonly number[]
  /** The URLs that are known already. The others are requested. */
  readonly uploadUrls: readonly PartUploadUrl[]
}

/** Sends the remaining parts, one after another, and has the service put the file together. */
export async function upload(
  file: Blob,
  transfer: Transfer,
  headers: Readonly<Record<string, string>>,
  repository: FileRepository,
  { totalParts, chunkSize, parts, uploadUrls }: Remaining,
): Promise<Result<void>> {
  const { metadata, cancelToken } = transfer
  const partLength = chunkSize ?? file.size
  const missing = new Map(
    parts.map((number) => [number, file.slice(partLength * (number - 1), partLength * number)]),
  )
  let sent = file.size - [...missing.values()].reduce((sum, { size }) => sum + size, 0)
  let addresses = uploadUrls
  let renewed: number | null = null

  while (missing.size > 0) {
    for (const { partNumber, uploadUrl } of addresses) {
      const part = missing.get(partNumber)
      if (!part) continue
      const before = sent
      const answer = await repository.uploadPart(uploadUrl, part, {
        headers,
        cancelToken,
        onSendProgress: (bytes) => transfer.moved(before + bytes, file.size),
      })
      if (!answer.ok && answer.failure instanceof ForbiddenFailure) {
        // The URL has expired, as happens on slow connections. New URLs are requested, but only once for each part.
        if (renewed === partNumber) return failed(new ServerFailure())
        renewed = partNumber
        break
      }
      if (!answer.ok) return answer
      missing.delete(partNumber)
      sent += part.size
    }
    if (missing.size === 0) break
    const startFromPart = Math.min(...missing.keys())
    const urlCount = totalParts - startFromPart + 1
    const answer = await repository.getUploadUrls(metadata, { urlCount, startFromPart }, cancelToken)
    if (!answer.ok) return answer
    addresses = answer.value
    // Without a URL for any missing part, this loop would never end.
    if (!addresses.some(({ partNumber }) => missing.has(partNumber))) return failed(new ServerFailure())
  }

  const complete = () => repository.completeUpload(metadata, totalParts, cancelToken)
  let answer = await complete()
  if (!answer.ok && answer.failure instanceof UnansweredFailure) {
    const status = await repository.getUploadStatus(metadata, cancelToken)
    if (status.ok) answer = isFinalized(status.value) ? success() : await complete()
  }
  if (answer.ok) transfer.complete(file.size)
  return answer
}
