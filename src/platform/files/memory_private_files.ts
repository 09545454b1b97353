import { concatBytes } from './bytes'
import type { OpenableFiles, OpenFile } from './open_file'
import { PrivateFileError, PrivateFiles, type PrivatePath } from './private_files'
import { splitPath } from './private_path'

export class MemoryPrivateFiles extends PrivateFiles implements OpenableFiles {
  private readonly files = new Map<PrivatePath, Uint8Array<ArrayBuffer>>()

  async exists(path: PrivatePath): Promise<boolean> {
    splitPath(path)
    return this.files.has(path)
  }

  async size(path: PrivatePath): Promise<number> {
    return this.get(path).length
  }

  async read(path: PrivatePath, start = 0, end?: number): Promise<Uint8Array<ArrayBuffer>> {
    return this.get(path).slice(start, end)
  }

  async readBlob(path: PrivatePath): Promise<Blob> {
    return new Blob([this.get(path)])
  }

  async write(path: PrivatePath, content: Uint8Array | Blob): Promise<void> {
    splitPath(path)
    const bytes = content instanceof Blob ? new Uint8Array(await content.arrayBuffer()) : content.slice()
    this.files.set(path, bytes)
  }

  async writeAt(path: PrivatePath, offset: number, pieces: readonly Uint8Array[]): Promise<void> {
    splitPath(path)
    this.put(path, offset, concatBytes(...pieces))
  }

  private put(path: PrivatePath, offset: number, bytes: Uint8Array): void {
    const old = this.files.get(path) ?? new Uint8Array()
    const next = new Uint8Array(Math.max(old.length, offset + bytes.length))
    next.set(old)
    next.set(bytes, offset)
    this.files.set(path, next)
  }

  async append(path: PrivatePath, bytes: Uint8Array): Promise<void> {
    await this.writeAt(path, this.files.get(path)?.length ?? 0, [bytes])
  }

  async openToRead<T>(path: PrivatePath, work: (file: OpenFile) => Promise<T>): Promise<T> {
    this.get(path)
    return this.openToWrite(path, work)
  }

  async openToWrite<T>(path: PrivatePath, work: (file: OpenFile) => Promise<T>): Promise<T> {
    if (!this.files.has(path)) await this.write(path, new Uint8Array())
    const get = () => this.get(path)
    return work({
      get size() {
        return get().length
      },
      read: (offset, bytes) => {
        const window = get().subarray(offset, offset + bytes.length)
        bytes.set(window)
        return window.length
      },
      write: (offset, bytes) => this.put(path, offset, bytes),
      truncate: (size) => this.files.set(path, get().slice(0, size)),
    })
  }

  async rename(from: PrivatePath, to: PrivatePath): Promise<void> {
    splitPath(to)
    const bytes = this.get(from)
    this.files.delete(from)
    this.files.set(to, bytes)
  }

  async delete(path: PrivatePath): Promise<void> {
    splitPath(path)
    for (const file of this.files.keys()) {
      if (file === path || file.startsWith(`${path}/`)) this.files.delete(file)
    }
  }

  async list(folder: PrivatePath): Promise<string[]> {
    splitPath(folder)
    const inside = [...this.files.keys()].filter((file) => file.startsWith(`${folder}/`))
    return [...new Set(inside.map((file) => file.slice(folder.length + 1).replace(/\/.*/, '')))]
  }

  private get(path: PrivatePath): Uint8Array<ArrayBuffer> {
    splitPath(path)
    const bytes = this.files.get(path)
    if (!bytes) throw new PrivateFileError('not_found', `${path}: There is no such file.`)
    return bytes
  }
}
