import type { MediaEncryptionService } from '@/application/abstractions/media_encryption_service'
import { VideoPlaybackSourceResolver } from '@/domain/ports/video_playback_source_resolver'
import type { FilePath } from '@/domain/value_objects/files/file_path'
import type { PrivateFiles } from '@/platform/files/private_files'
import type { MediaServer } from '@/platform/served_media/media_server'

const contentType = 'video/mp4'
/** That of all files that can be sent. */
const mostInMemory = 100 * 1024 * 1024

/**
 * A sealed video is opened while it plays, only where the player is, by way of the service worker. Where there is
 * none, it is opened into memory.
 */
export class VideoPlaybackSourceResolverImpl extends VideoPlaybackSourceResolver {
  private readonly addresses = new Map<FilePath, Promise<string>>()

  constructor(
    private readonly files: PrivateFiles,
    private readonly encryption: MediaEncryptionService,
    private readonly server: MediaServer,
  ) {
    super()
  }

  resolve(path: FilePath, key: string | null): Promise<string> {
    const known = this.addresses.get(path)
    if (known) return known
    const address = this.open(path, key)
    this.addresses.set(path, address)
    address.catch(() => this.addresses.delete(path))
    return address
  }

  release(path: FilePath): void {
    const address = this.addresses.get(path)
    this.addresses.delete(path)
    address?.then(
      (address) => (address.startsWith('blob:') ? URL.revokeObjectURL(address) : this.server.revoke(address)),
      () => {},
    )
  }

  private async open(path: FilePath, key: string | null): Promise<string> {
    if (!key) return URL.createObjectURL(await this.files.readBlob(path))
    // Also tells a missing or damaged file before a player has to.
    const length = await this.encryption.plaintextLength(path)
    if (await this.server.isReachable()) {
      return this.server.publish({
        contentType,
        length: () => Promise.resolve(length),
        read: (start, end) => this.encryption.decrypt(path, key, { start, end }),
      })
    }
    if (length > mostInMemory)
      throw new RangeError('The video is too large to be opened without a service worker.')
    const pieces: Uint8Array<ArrayBuffer>[] = []
    for await (const piece of this.encryption.decrypt(path, key)) pieces.push(piece)
    return URL.createObjectURL(new Blob(pieces, { type: contentType }))
  }
}
