import type { PrivatePath } from './private_files'

/** A file that stays open while many pieces of it are read or written. */
export interface OpenFile {
  readonly size: number
  /**
   * Reads from an offset on into `bytes` and returns how many bytes were read. Callers can pass the same `bytes` again
   * and again, because allocating new memory takes longer than the reading.
   */
  read(offset: number, bytes: Uint8Array): number
  write(offset: number, bytes: Uint8Array): void
  truncate(size: number): void
}

/** Files that can be read and written synchronously, as in a worker. A file is closed when the work on it ends. */
export interface OpenableFiles {
  openToRead<T>(path: PrivatePath, work: (file: OpenFile) => Promise<T>): Promise<T>
  /** Creates the file if there is none. Nothing else can open it until the work ends. */
  openToWrite<T>(path: PrivatePath, work: (file: OpenFile) => Promise<T>): Promise<T>
}
