import type { FilePath } from '@/domain/media/file_path'

/**
 * Encrypts and decrypts files. They stay encrypted on the device; the decrypted content is only in memory. Throws a
 * `CryptoKeyMismatchException` or a `CryptoCorruptedException` for a file that cannot be decrypted.
 */
export abstract class MediaEncryptionService {
  abstract generateFileKey(): string

  /**
   * Writes an encrypted copy beside the plain file, and returns its size. Store the key next, and only then call
   * `replace`: in any other order, a crash in between would lose the key or the file.
   */
  abstract encrypt(path: FilePath, key: string, onProgress?: (fraction: number) => void): Promise<number>
  /** Encrypts content that was never on the disk, and returns the size of the new file. */
  abstract write(path: FilePath, content: Blob, key: string): Promise<number>
  abstract replace(path: FilePath): Promise<void>
  /** Whether the file at this path is encrypted with this key, and not still the plain one. */
  abstract isEncrypted(path: FilePath, key: string): Promise<boolean>

  abstract plaintextLength(path: FilePath): Promise<number>
  /** Decrypts the whole file. For files that are small, or shown as a whole. */
  abstract decryptToMemory(path: FilePath, key: string): Promise<Uint8Array<ArrayBuffer>>
  /** Decrypts the part from `start` to `end`, piece by piece as the caller reads it. */
  abstract decrypt(
    path: FilePath,
    key: string,
    window?: { start: number; end: number },
  ): AsyncIterable<Uint8Array<ArrayBuffer>>
}
