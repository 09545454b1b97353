import { OriginPrivateFiles, openFolder, reporting } from './origin_private_files'
import { PrivateFileError, type PrivatePath } from './private_files'
import { splitPath } from './private_path'

/** The private files inside a worker, the only place where a browser writes at an offset. */
export class WorkerPrivateFiles extends OriginPrivateFiles {
  /** Through a handle of its own, which takes a fraction of the time that the way through a blob does. */
  override read(
    path: PrivatePath,
    start = 0,
    end = Number.POSITIVE_INFINITY,
  ): Promise<Uint8Array<ArrayBuffer>> {
    return reporting(path, async () => {
      const { folders, name } = splitPath(path)
      const handle = await (await openFolder(folders)).getFileHandle(name)
      const file = await handle.createSyncAccessHandle({ mode: 'read-only' })
      try {
        const bytes = new Uint8Array(Math.max(0, Math.min(end, file.getSize()) - start))
        file.read(bytes, { at: start })
        return bytes
      } finally {
        file.close()
      }
    })
  }

  write(path: PrivatePath, content: Uint8Array | Blob): Promise<void> {
    return reporting(path, async () => {
      const { folders, name } = splitPath(path)
      const drafts = await openDrafts()
      const draftName = crypto.randomUUID()
      const draft = await drafts.getFileHandle(draftName, { create: true })
      try {
        await change(draft, async (file) => {
          for await (const bytes of windowsOf(content)) put(file, bytes, file.getSize())
        })
        await draft.move(await openFolder(folders, true), name)
      } catch (error) {
        await drafts.removeEntry(draftName)
        throw error
      }
    })
  }

  writeAt(path: PrivatePath, offset: number, bytes: Uint8Array): Promise<void> {
    return changeAt(path, (file) => put(file, bytes, offset))
  }

  append(path: PrivatePath, bytes: Uint8Array): Promise<void> {
    return changeAt(path, (file) => put(file, bytes, file.getSize()))
  }

  rename(from: PrivatePath, to: PrivatePath): Promise<void> {
    return reporting(from, async () => {
      const [source, target] = [splitPath(from), splitPath(to)]
      const file = await (await openFolder(source.folders)).getFileHandle(source.name)
      await file.move(await openFolder(target.folders, true), target.name)
    })
  }

  async delete(path: PrivatePath): Promise<void> {
    try {
      await reporting(path, async () => {
        const { folders, name } = splitPath(path)
        await (await openFolder(folders)).removeEntry(name, { recursive: true })
      })
    } catch (error) {
      if (!(error instanceof PrivateFileError && error.reason === 'not_found')) throw error
    }
  }
}

/** Where a file is written before it takes the place of the old one. */
async function openDrafts(): Promise<FileSystemDirectoryHandle> {
  const root = await navigator.storage.getDirectory()
  return root.getDirectoryHandle('file_drafts', { create: true })
}

/** Deletes what crashes left behind; a younger draft may still be in another worker's hands. */
export async function deleteAbandonedDrafts(): Promise<void> {
  const drafts = await openDrafts()
  for await (const [name, draft] of drafts.entries()) {
    const written = draft.kind === 'file' ? (await draft.getFile()).lastModified : 0
    if (written < Date.now() - 60 * 60 * 1000) await drafts.removeEntry(name)
  }
}

function changeAt(path: PrivatePath, work: (file: FileSystemSyncAccessHandle) => void): Promise<void> {
  return reporting(path, async () => {
    const { folders, name } = splitPath(path)
    const file = await (await openFolder(folders, true)).getFileHandle(name, { create: true })
    await change(file, async (access) => work(access))
  })
}

async function change(
  handle: FileSystemFileHandle,
  work: (file: FileSystemSyncAccessHandle) => Promise<void>,
): Promise<void> {
  const file = await handle.createSyncAccessHandle()
  const size = file.getSize()
  try {
    await work(file)
    file.flush()
  } catch (error) {
    // Half of an appended chunk would pass for received data.
    file.truncate(size)
    throw error
  } finally {
    file.close()
  }
}

function put(file: FileSystemSyncAccessHandle, bytes: Uint8Array, at: number): void {
  // In a private window a full disk throws nothing; only the count tells.
  if (file.write(bytes, { at }) !== bytes.byteLength) {
    throw new PrivateFileError('no_space', `No room for ${bytes.byteLength} bytes.`)
  }
}

/** A large file comes from disk piece by piece. */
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
