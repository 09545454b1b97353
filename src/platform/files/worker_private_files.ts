import { newDraft } from './drafts'
import type { OpenableFiles, OpenFile } from './open_file'
import { fileError, forgetFolder, OriginPrivateFiles, openFolder, reporting } from './origin_private_files'
import { PrivateFileError, type PrivatePath } from './private_files'
import { splitPath } from './private_path'

/** The private files inside a worker. Only there can a browser change a part of a file without copying the rest. */
export class WorkerPrivateFiles extends OriginPrivateFiles implements OpenableFiles {
  /** Reads through a synchronous access handle, which takes a fraction of the time that a Blob takes. */
  override read(
    path: PrivatePath,
    start = 0,
    end = Number.POSITIVE_INFINITY,
  ): Promise<Uint8Array<ArrayBuffer>> {
    return this.openToRead(path, async (file) => {
      const bytes = new Uint8Array(Math.max(0, Math.min(end, file.size) - start))
      file.read(start, bytes)
      return bytes
    })
  }

  async openToRead<T>(path: PrivatePath, work: (file: OpenFile) => Promise<T>): Promise<T> {
    const access = await reporting(path, async () => {
      const { folders, name } = splitPath(path)
      const handle = await (await openFolder(folders)).getFileHandle(name)
      return handle.createSyncAccessHandle({ mode: 'read-only' })
    })
    try {
      return await work(new AccessedFile(path, access))
    } finally {
      access.close()
    }
  }

  async openToWrite<T>(path: PrivatePath, work: (file: OpenFile) => Promise<T>): Promise<T> {
    const access = await reporting(path, async () => {
      const { folders, name } = splitPath(path)
      const handle = await (await openFolder(folders, true)).getFileHandle(name, { create: true })
      return handle.createSyncAccessHandle()
    })
    const size = access.getSize()
    try {
      const result = await work(new AccessedFile(path, access))
      access.flush()
      return result
    } catch (error) {
      // Removes what was appended. Otherwise half of a chunk would pass for downloaded data.
      access.truncate(size)
      throw error
    } finally {
      access.close()
    }
  }

  async write(path: PrivatePath, content: Uint8Array | Blob): Promise<void> {
    const draft = newDraft()
    try {
      await this.openToWrite(draft, async (file) => {
        for await (const bytes of windowsOf(content)) file.write(file.size, bytes)
      })
      await this.rename(draft, path)
    } catch (error) {
      await this.delete(draft)
      throw error
    }
  }

  writeAt(path: PrivatePath, offset: number, pieces: readonly Uint8Array[]): Promise<void> {
    return this.openToWrite(path, async (file) => {
      let at = offset
      for (const piece of pieces) {
        file.write(at, piece)
        at += piece.length
      }
    })
  }

  append(path: PrivatePath, bytes: Uint8Array): Promise<void> {
    return this.openToWrite(path, async (file) => file.write(file.size, bytes))
  }

  rename(from: PrivatePath, to: PrivatePath): Promise<void> {
    return reporting(from, async () => {
      const [source, target] = [splitPath(from), splitPath(to)]
      const file = await (await openFolder(source.folders)).getFileHandle(source.name)
      const folder = await openFolder(target.folders, true)
      try {
        await file.move(folder, target.name)
      } catch (error) {
        if (!(error instanceof DOMException && error.name === 'NotAllowedError')) throw error
        // Chromium before 126 does not allow `move`, at least when it runs without a window (headless).
        const copy = await folder.getFileHandle(target.name, { create: true })
        try {
          // When the stream ends, the copy replaces the old file at this path atomically.
          await (await file.getFile()).stream().pipeTo(await copy.createWritable())
        } catch (failure) {
          // An empty copy was created just now, by `getFileHandle`. It would pass for the complete file.
          if ((await copy.getFile()).size === 0) await folder.removeEntry(target.name)
          throw failure
        }
        await (await openFolder(source.folders)).removeEntry(source.name)
      }
    })
  }

  async delete(path: PrivatePath): Promise<void> {
    try {
      await reporting(path, async () => {
        const { folders, name } = splitPath(path)
        await (await openFolder(folders)).removeEntry(name, { recursive: true })
        forgetFolder(path)
      })
    } catch (error) {
      if (!(error instanceof PrivateFileError && error.reason === 'not_found')) throw error
    }
  }
}

class AccessedFile implements OpenFile {
  constructor(
    private readonly path: PrivatePath,
    private readonly access: FileSystemSyncAccessHandle,
  ) {}

  get size(): number {
    return this.access.getSize()
  }

  read(offset: number, bytes: Uint8Array): number {
    return this.access.read(bytes, { at: offset })
  }

  truncate(size: number): void {
    try {
      this.access.truncate(size)
    } catch (error) {
      throw fileError(this.path, error)
    }
  }

  write(offset: number, bytes: Uint8Array): void {
    let written: number
    try {
      written = this.access.write(bytes, { at: offset })
    } catch (error) {
      throw fileError(this.path, error)
    }
    // In a private browser window a full disk causes no error. Only the number of written bytes shows it.
    if (written !== bytes.byteLength) {
      throw new PrivateFileError('no_space', `${this.path}: No room for ${bytes.byteLength} bytes.`)
    }
  }
}

/** Returns the content in pieces, so that a large Blob is never in memory as a whole. */
async function* windowsOf(content: Uint8Array | Blob): AsyncGenerator<Uint8Array> {
  if (content instanceof Uint8Array) {
    yield content
    return
  }
  const length = 4 * 1024 * 1024
  for (let at = 0; at < content.size; at += length) {
    yield new Uint8Array(await content.slice(at, at + length).arrayBuffer())
  }
}
