/** Functions of Chromium for private files that are missing in TypeScript's DOM library. */
interface FileSystemFileHandle {
  /** Works only in workers. Nothing else can change the file until the handle is closed. */
  createSyncAccessHandle(options?: { mode: 'read-only' }): Promise<FileSystemSyncAccessHandle>
  /** Moves the file. A file that has the new name already is replaced atomically. */
  move(parent: FileSystemDirectoryHandle, name: string): Promise<void>
}

interface FileSystemSyncAccessHandle {
  getSize(): number
  read(bytes: Uint8Array, options: { at: number }): number
  write(bytes: Uint8Array, options: { at: number }): number
  truncate(size: number): void
  flush(): void
  close(): void
}
