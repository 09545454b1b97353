import type { FilePath } from '@/domain/value_objects/files/file_path'

/** Addresses that a player can open for videos on this device, sealed ones too. */
export abstract class VideoPlaybackSourceResolver {
  /** The same address until it is released; null stands for the key of a file that is not sealed. */
  abstract resolve(path: FilePath, key: string | null): Promise<string>
  /** The address opens nothing from then on. */
  abstract release(path: FilePath): void
}
