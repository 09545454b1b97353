/** What Chromium offers for private files and TypeScript's page library leaves out. */
interface FileSystemFileHandle {
  /** Only in workers. Until it is closed, the file cannot be changed by another way. */
  createSyncAccessHandle(options?: { mode: 'read-only' }): Promise<FileSystemSyncAccessHandle>
  /** Takes the place of a file of that name in one step. */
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
