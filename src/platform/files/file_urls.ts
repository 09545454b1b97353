import type { PrivatePath } from './private_files'

export interface OpenedFile {
  readonly url: string
  /** The memory that the file takes while it is open, in bytes. */
  readonly memory: number
  /** Revokes the URL. */
  close(): void
}

/** Opens private files for views and players. The key is null for a file that is not encrypted. */
export interface FileOpener {
  open(path: PrivatePath, key: string | null): Promise<OpenedFile>
}

/**
 * How many files may stay open after their last use: enough for those that come back into view when a list is scrolled.
 */
const unusedKept = 100
const unusedMemory = 24 * 1024 * 1024

interface Entry {
  readonly path: PrivatePath
  opening: Promise<OpenedFile> | null
  opened: OpenedFile | null
  users: number
}

/**
 * A cache of URLs under which private files are shown and played, including encrypted ones. Views get theirs with
 * `useFileUrl`. A file keeps its URL for as long as possible, because the browser need not read a picture again that it
 * has just shown under the same URL.
 */
export class FileUrls {
  /** Unused files are in the order of their release, the last one at the end. */
  private readonly entries = new Map<string, Entry>()

  constructor(private readonly files: FileOpener) {}

  /** Returns the URL of a file that is open; null if it is not. */
  get(path: PrivatePath, key: string | null = null): string | null {
    return this.entries.get(nameOf(path, key))?.opened?.url ?? null
  }

  /**
   * Opens the file and returns its URL, which works at least until `release` or `discard`. Rejects if the file cannot
   * be opened.
   */
  async hold(path: PrivatePath, key: string | null = null): Promise<string> {
    const name = nameOf(path, key)
    const entry = this.entries.get(name) ?? { path, opening: null, opened: null, users: 0 }
    this.entries.set(name, entry)
    entry.users++
    entry.opening ??= this.files.open(path, key)
    try {
      const opened = await entry.opening
      entry.opened = opened
      // The entry was removed while the file was being opened.
      if (this.entries.get(name) !== entry) opened.close()
      return opened.url
    } catch (error) {
      entry.opening = null
      throw error
    }
  }

  release(path: PrivatePath, key: string | null = null): void {
    const name = nameOf(path, key)
    const entry = this.entries.get(name)
    if (!entry || --entry.users > 0) return
    this.entries.delete(name)
    this.entries.set(name, entry)
    const unused = [...this.entries].filter(([, { users }]) => users === 0)
    let memory = 0
    for (const [index, [name, { opened }]] of unused.reverse().entries()) {
      memory += opened?.memory ?? 0
      if (index >= unusedKept || memory > unusedMemory) this.close(name)
    }
  }

  /** Closes a file even if it is in use, for example before it is deleted. */
  discard(path: PrivatePath): void {
    for (const [name, entry] of this.entries) if (entry.path === path) this.close(name)
  }

  private close(name: string): void {
    this.entries.get(name)?.opened?.close()
    this.entries.delete(name)
  }
}

function nameOf(path: PrivatePath, key: string | null): string {
  return `${path}|${key ?? ''}`
}
