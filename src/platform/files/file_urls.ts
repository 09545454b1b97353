import type { PrivatePath } from './private_files'

export interface OpenedFile {
  readonly url: string
  /** What it takes in memory while it is open, in bytes. */
  readonly memory: number
  /** The address opens nothing from then on. */
  close(): void
}

/** Opens private files for views and players; null stands for the key of a file that is not sealed. */
export interface FileOpener {
  open(path: PrivatePath, key: string | null): Promise<OpenedFile>
}

/** Enough for what comes back into sight when a list is scrolled. */
const unusedKept = 100
const unusedMemory = 24 * 1024 * 1024

interface Entry {
  readonly path: PrivatePath
  opening: Promise<OpenedFile> | null
  opened: OpenedFile | null
  users: number
}

/**
 * Addresses under which private files are shown and played, sealed ones too. Views take theirs with `useFileUrl`. An
 * address stays the same for as long as it can, because the browser need not read a picture again that it has just
 * shown under it.
 */
export class FileUrls {
  /** Those released last stand at the end. */
  private readonly entries = new Map<string, Entry>()

  constructor(private readonly files: FileOpener) {}

  /** Null until the file was opened once. */
  get(path: PrivatePath, key: string | null = null): string | null {
    return this.entries.get(nameOf(path, key))?.opened?.url ?? null
  }

  /** Keeps the address until it is given back with `release`. Fails when there is no such file. */
  async hold(path: PrivatePath, key: string | null = null): Promise<string> {
    const name = nameOf(path, key)
    const entry = this.entries.get(name) ?? { path, opening: null, opened: null, users: 0 }
    this.entries.set(name, entry)
    entry.users++
    entry.opening ??= this.files.open(path, key)
    try {
      const opened = await entry.opening
      entry.opened = opened
      // It was discarded meanwhile.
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

  /** For a file that is about to go. */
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
