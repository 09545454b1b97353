import { type FilePath, profileFilePath, profileFolder } from '@/domain/media/file_path'
import type { PublicImageVariant } from '@/domain/media/public_image'
import { bytesToHex } from '@/platform/files/bytes'
import type { PrivateFiles } from '@/platform/files/private_files'

export interface ProfilePhoto {
  readonly userId: string
  readonly fileId: string
}

/** In pixels: the size for notifications. A marker file contains the name of the current file in this size. */
const markedWidth = 256

/** Stores profile photos on this device: one file for each size. Its name contains a hash of its URL. */
export class ProfileImageFiles {
  constructor(private readonly files: PrivateFiles) {}

  /** Returns the smallest stored file that is large enough, otherwise the largest one; null if there is none. */
  async find(photo: ProfilePhoto, size: number): Promise<FilePath | null> {
    const stored = (await this.list(photo)).sort((a, b) => a.width - b.width)
    return (stored.find(({ width }) => width >= size) ?? stored.at(-1))?.path ?? null
  }

  /** Returns the path for a variant; null if the ids that a service has given are no valid file names. */
  async pathOf({ userId, fileId }: ProfilePhoto, variant: PublicImageVariant): Promise<FilePath | null> {
    const hash = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(variant.url))
    return profileFilePath(userId, `${fileId}_${variant.width}_${bytesToHex(new Uint8Array(hash))}.webp`)
  }

  exists(path: FilePath): Promise<boolean> {
    return this.files.exists(path)
  }

  /** Stores a photo, and deletes files of the same width that came from an earlier URL. */
  async save(photo: ProfilePhoto, width: number, path: FilePath, content: Uint8Array): Promise<void> {
    const replaced = (await this.list(photo)).filter((stored) => stored.width === width)
    await this.files.write(path, content)
    for (const stored of replaced) if (stored.path !== path) await this.files.delete(stored.path)
    const marker = profileFilePath(photo.userId, `${photo.fileId}_${width}.current`)
    const name = path.slice(path.lastIndexOf('/') + 1)
    if (width === markedWidth && marker) await this.files.write(marker, new TextEncoder().encode(name))
  }

  async delete(photo: ProfilePhoto): Promise<void> {
    for (const { path } of await this.list(photo)) await this.files.delete(path)
    const marker = profileFilePath(photo.userId, `${photo.fileId}_${markedWidth}.current`)
    if (marker) await this.files.delete(marker)
  }

  private async list({ userId, fileId }: ProfilePhoto): Promise<{ width: number; path: FilePath }[]> {
    const folder = profileFolder(userId)
    if (!folder) return []
    return (await this.files.list(folder)).flatMap((name) => {
      const [, width] =
        (name.startsWith(`${fileId}_`) && /^(\d+)_[0-9a-f]+\.webp$/.exec(name.slice(fileId.length + 1))) || []
      return width === undefined ? [] : [{ width: Number(width), path: `${folder}/${name}` }]
    })
  }
}
