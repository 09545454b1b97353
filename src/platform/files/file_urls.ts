import type { PrivateFiles, PrivatePath } from './private_files'

/** Enough for what comes back into sight when a list is scrolled. */
const unusedKept = 100

interface Entry {
  url: string | null
  users: number
}

/** Addresses under which views show private files. Views take theirs with `useFileUrl`. */
export class FileUrls {
  /** Those released last stand at the end. */
  private readonly entries = new Map<PrivatePath, Entry>()

  constructor(private readonly files: PrivateFiles) {}

  /** Null until the file was opened once. */
  get(path: PrivatePath): string | null {
    return this.entries.get(path)?.url ?? null
  }

  /** Keeps the address until it is given back with `release`. Fails when there is no such file. */
  async hold(path: PrivatePath): Promise<void> {
    const entry = this.entries.get(path) ?? { url: null, users: 0 }
    this.entries.set(path, entry)
    entry.users++
    if (entry.url === null) {
      const file = await this.files.readBlob(path)
      // Another view may have opened it meanwhile.
      entry.url ??= URL.createObjectURL(file)
    }
  }

  release(path: PrivatePath): void {
    const entry = this.entries.get(path)
    if (!entry || --entry.users > 0) return
    this.entries.delete(path)
    this.entries.set(path, entry)
    const unused = [...this.entries].filter(([, { users }]) => users === 0)
    for (const [oldest, { url }] of unused.slice(0, -unusedKept)) {
      this.entries.delete(oldest)
      if (url) URL.revokeObjectURL(url)
    }
  }
}
