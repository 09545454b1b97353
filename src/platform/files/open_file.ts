import type { PrivatePath } from './private_files'

/** A file that stays open while many pieces of it are read or written. */
export interface OpenFile {
  readonly size: number
  /** Fills the bytes from an offset on and answers how many there were; new memory costs more than the reading. */
  read(offset: number, bytes: Uint8Array): number
  write(offset: number, bytes: Uint8Array): void
  truncate(size: number): void
}

/** Files whose pieces are near, as they are in a worker. A file is closed when the work on it ends. */
export interface OpenableFiles {
  openToRead<T>(path: PrivatePath, work: (file: OpenFile) => Promise<T>): Promise<T>
  /** Nobody else can open the file meanwhile. It is made if there is none. */
  openToWrite<T>(path: PrivatePath, work: (file: OpenFile) => Promise<T>): Promise<T>
}
