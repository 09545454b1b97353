import { closeSync, fstatSync, mkdirSync, openSync, readSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

/** The contents of files: stored in the folder, or in memory if none is given. */
export class StoredBytes {
  private readonly entries = new Map<string, Uint8Array<ArrayBuffer>>()

  constructor(private readonly folder?: string) {}

  write(name: string, bytes: Uint8Array<ArrayBuffer>) {
    if (this.folder === undefined) return void this.entries.set(name, bytes)
    mkdirSync(this.folder, { recursive: true })
    writeFileSync(join(this.folder, name), bytes)
  }

  /** Returns the bytes of an entry from `start` up to, but not including, `end`. */
  read(name: string, start: number, end: number): Uint8Array<ArrayBuffer> {
    if (this.folder === undefined) return (this.entries.get(name) ?? new Uint8Array()).slice(start, end)
    const file = openSync(join(this.folder, name), 'r')
    try {
      const bytes = new Uint8Array(Math.max(0, Math.min(end, fstatSync(file).size) - start))
      readSync(file, bytes, 0, bytes.length, start)
      return bytes
    } finally {
      closeSync(file)
    }
  }

  delete(name: string) {
    this.entries.delete(name)
    if (this.folder !== undefined) rmSync(join(this.folder, name), { force: true })
  }
}
