import { type Result, success } from '@/core/errors/result'
import { ValidationException } from '@/core/exceptions/server_exception'
import type { FileMetadata } from '@/domain/media/file_metadata'
import { type FilePath, temporaryPath } from '@/domain/media/file_path'
import type { FileRepository } from '@/domain/media/file_repository'
import { PrivateFileError, type PrivateFiles } from '@/platform/files/private_files'
import { parseUrl } from '@/platform/links/parse_url'
import { inBatches } from './batches'
import type { Transfer } from './transfer'

export interface DownloadChecks {
  /** Whether the downloaded part belongs to the file that the service has now. By default, only sizes are compared. */
  readonly canContinue?: (found: FileMetadata) => Promise<boolean>
  /** Whether the content of the downloaded file is valid. If not, the file is deleted. */
  readonly isSound?: (file: FilePath) => Promise<boolean>
}

/** Downloads what is missing in the temporary file, and moves the complete file to its path. */
export async function download(
  path: FilePath,
  transfer: Transfer,
  headers: Readonly<Record<string, string>>,
  repository: FileRepository,
  files: PrivateFiles,
  { canContinue = async () => true, isSound = async () => true }: DownloadChecks,
): Promise<Result<void>> {
  const { metadata, cancelToken } = transfer
  const found = await repository.getFileMetadata(metadata.fileId, { headers, cancelToken })
  if (!found.ok) {
    if (!transfer.isCancelled) transfer.tellStopped()
    return found
  }
  const { size, downloadUrl } = found.value
  const temporary = temporaryPath(path)

  let received = (await files.exists(temporary)) ? await files.size(temporary) : 0
  if (!(await canContinue(found.value)) || received > size) {
    // The temporary file does not belong to this file, or that is unknown because the service gave no size.
    await files.delete(temporary)
    received = 0
  }
  try {
    if (received < size || size < 1) {
      const options = { headers, cancelToken, rangeStart: received }
      for await (const batch of inBatches(repository.download(webAddress(downloadUrl), options))) {
        if (size > 0 && received + batch.size > size) {
          await files.delete(temporary)
          throw failedDownload()
        }
        await files.writeAt(temporary, received, batch.pieces)
        received += batch.size
        transfer.moved(received, size)
      }
      if (received < size || received === 0) throw failedDownload()
    }
    if (transfer.isCancelled) return success()
    if (!(await isSound(temporary))) {
      await files.delete(temporary)
      throw new ValidationException('errors.file_damaged')
    }
    await files.rename(temporary, path)
  } catch (error) {
    // The received part is kept for the next attempt, unless the disk is full.
    if (error instanceof PrivateFileError && error.reason === 'no_space') await files.delete(temporary)
    if (!transfer.isCancelled) transfer.tellStopped()
    throw error
  }
  transfer.complete(received)
  return success()
}

function webAddress(address: string | null): string {
  if (address === null || !/^https?:\/\/./i.test(address) || !parseUrl(address)) throw failedDownload()
  return address
}

function failedDownload(): ValidationException {
  return new ValidationException('errors.download_failed')
}
