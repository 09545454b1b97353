import type { MediaEncryptionService } from '@/application/media/media_encryption_service'
import type { FilePath } from '@/domain/media/file_path'
import { addressToShow, shownType } from '@/platform/files/address_to_show'
import type { FileOpener, OpenedFile } from '@/platform/files/file_urls'
import type { PrivateFiles } from '@/platform/files/private_files'
import type { MediaServer } from '@/platform/served_media/media_server'

/** In bytes: the largest file that is decrypted into memory. Users cannot send larger ones. */
const mostInMemory = 100 * 1024 * 1024

/**
 * Encrypted files are read through the service worker, and only the parts that are read are decrypted. Without a
 * service worker, the whole file is decrypted into memory. This is the last resort, because browsers write large blobs
 * to the disk.
 */
export class MediaFileOpener implements FileOpener {
  constructor(
    private readonly files: PrivateFiles,
    private readonly encryption: MediaEncryptionService,
    private readonly server: MediaServer,
  ) {}

  async open(path: FilePath, key: string | null): Promise<OpenedFile> {
    if (!key) return addressOf(await this.files.readBlob(path), 0)
    if (await this.server.isReachable()) {
      const url = this.server.publish({
        contentType: shownType,
        length: () => this.encryption.plaintextLength(path),
        read: (start, end) => this.encryption.decrypt(path, key, { start, end }),
      })
      return { url, memory: 0, close: () => this.server.revoke(url) }
    }
    const length = await this.encryption.plaintextLength(path)
    if (length > mostInMemory)
      throw new RangeError('The file is too large to be opened without a service worker.')
    const pieces: Uint8Array<ArrayBuffer>[] = []
    for await (const piece of this.encryption.decrypt(path, key)) pieces.push(piece)
    return addressOf(new Blob(pieces), length)
  }
}

function addressOf(content: Blob, memory: number): OpenedFile {
  const url = addressToShow(content)
  return { url, memory, close: () => URL.revokeObjectURL(url) }
}
