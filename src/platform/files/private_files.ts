/** A file or folder by its path inside the application's private storage: "chat/images/ab12.jpg". */
export type PrivatePath = string

export class PrivateFileError extends Error {
  override readonly name = 'PrivateFileError'

  constructor(
    readonly reason: 'not_found' | 'no_space' | 'invalid_path' | 'failed',
    message: string,
  ) {
    super(message)
  }
}

/**
 * The application's private files. A path is refused if a segment is empty, "." or "..", or contains a separator or
 * control character. Parent folders are created together with the first file in them.
 */
export abstract class PrivateFiles {
  abstract exists(path: PrivatePath): Promise<boolean>
  abstract size(path: PrivatePath): Promise<number>
  /** Returns the whole file, or the window [start, end) of it. Returns fewer bytes if the file is shorter. */
  abstract read(path: PrivatePath, start?: number, end?: number): Promise<Uint8Array<ArrayBuffer>>
  /**
   * Returns a Blob for views and uploads, whose bytes stay on disk until they are read. The next change of the file
   * makes the Blob unreadable.
   */
  abstract readBlob(path: PrivatePath): Promise<Blob>
  /** Replaces the whole file at once: after a crash, there is either the old file or the new one. */
  abstract write(path: PrivatePath, content: Uint8Array | Blob): Promise<void>
  /**
   * Writes the pieces one after another from an offset on, and flushes; the file grows as needed. The buffers of the
   * pieces may be transferred instead of copied, so the caller must not use them any more.
   */
  abstract writeAt(path: PrivatePath, offset: number, pieces: readonly Uint8Array[]): Promise<void>
  abstract append(path: PrivatePath, bytes: Uint8Array): Promise<void>
  /** Moves a file. Replaces an existing file at the new path. */
  abstract rename(from: PrivatePath, to: PrivatePath): Promise<void>
  /** Deletes a file, or a folder with everything in it. Does nothing if the path does not exist. */
  abstract delete(path: PrivatePath): Promise<void>
  abstract list(folder: PrivatePath): Promise<string[]>
}
