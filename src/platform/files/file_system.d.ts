/** What Chromium offers for private files and TypeScript's page library leaves out. */
interface FileSystemFileHandle {
  /** Only in workers; excludes every other change of the file until it is closed. */
  createSyncAccessHandle(): Promise<FileSystemSyncAccessHandle>
  /** Takes the place of a file of that name in one step. */
  move(parent: FileSystemDirectoryHandle, name: string): Promise<void>
}

interface FileSystemSyncAccessHandle {
  getSize(): number
  write(bytes: Uint8Array, options: { at: number }): number
  truncate(size: number): void
  flush(): void
  close(): void
}
