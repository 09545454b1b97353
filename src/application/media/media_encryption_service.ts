import type { FilePath } from '@/domain/media/file_path'

/**
 * Files that only the holder of their key can read. They stay sealed on the device; plaintext is only in memory.
 * What cannot be opened is a `CryptoKeyMismatchException` or a `CryptoCorruptedException`.
 */
export abstract class MediaEncryptionService {
  abstract generateFileKey(): string

  /**
   * Seals the file beside the plain one and answers its new size. Store the key now, and only then let `replace`
   * give it its place: in any other order a crash in between would lose the key or the file.
   */
  abstract encrypt(path: FilePath, key: string, onProgress?: (fraction: number) => void): Promise<number>
  /** Seals what was never on the disk, and answers the size of the new file. */
  abstract write(path: FilePath, content: Blob, key: string): Promise<number>
  abstract replace(path: FilePath): Promise<void>
  /** Whether the file at this path is the one that the key opens, and not the plain one still. */
  abstract isEncrypted(path: FilePath, key: string): Promise<boolean>

  abstract plaintextLength(path: FilePath): Promise<number>
  /** The whole plaintext, for files that are small or shown as a whole. */
  abstract decryptToMemory(path: FilePath, key: string): Promise<Uint8Array<ArrayBuffer>>
  /** The plaintext from `start` to `end`, opened piece by piece as the listener asks for it. */
  abstract decrypt(
    path: FilePath,
    key: string,
    window?: { start: number; end: number },
  ): AsyncIterable<Uint8Array<ArrayBuffer>>
}
