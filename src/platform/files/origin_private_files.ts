import { wait } from '../promises/wait'
import { PrivateFileError, PrivateFiles, type PrivatePath } from './private_files'
import { splitPath } from './private_path'

/** The part of `PrivateFiles` that pages and workers share: reading from the origin private file system. */
export abstract class OriginPrivateFiles extends PrivateFiles {
  async exists(path: PrivatePath): Promise<boolean> {
    try {
      await this.readBlob(path)
      return true
    } catch (error) {
      if (error instanceof PrivateFileError && error.reason === 'not_found') return false
      throw error
    }
  }

  async size(path: PrivatePath): Promise<number> {
    return (await this.readBlob(path)).size
  }

  read(path: PrivatePath, start = 0, end?: number): Promise<Uint8Array<ArrayBuffer>> {
    return reporting(path, async () => {
      const blob = await this.readBlob(path)
      return new Uint8Array(await blob.slice(start, end).arrayBuffer())
    })
  }

  readBlob(path: PrivatePath): Promise<Blob> {
    return reporting(path, async () => {
      const { folders, name } = splitPath(path)
      const file = await (await openFolder(folders)).getFileHandle(name)
      return file.getFile()
    })
  }

  async list(folder: PrivatePath): Promise<string[]> {
    const { folders, name } = splitPath(folder)
    try {
      const names: string[] = []
      for await (const entry of (await openFolder([...folders, name])).keys()) names.push(entry)
      return names
    } catch (error) {
      const fault = fileError(folder, error)
      if (fault.reason === 'not_found') return []
      throw fault
    }
  }
}

const root = 'files'

/** A cache of opened folders by path. Without it, every folder of a path would need a call to the browser each time. */
const openedFolders = new Map<string, FileSystemDirectoryHandle>()

export async function openFolder(
  folders: readonly string[],
  create = false,
): Promise<FileSystemDirectoryHandle> {
  const path = folders.join('/')
  const opened = openedFolders.get(path)
  if (opened) return opened
  let folder = await navigator.storage.getDirectory()
  for (const name of [root, ...folders]) folder = await folder.getDirectoryHandle(name, { create })
  openedFolders.set(path, folder)
  return folder
}

/** Removes a deleted folder and those in it from the cache. Does nothing if the path was a file's. */
export function forgetFolder(path: PrivatePath): void {
  for (const opened of openedFolders.keys()) {
    if (opened === path || opened.startsWith(`${path}/`)) openedFolders.delete(opened)
  }
}

/** The errors of the browser for a file that another worker has open, or has changed while it was being read. */
const passingErrors = ['NoModificationAllowedError', 'NotReadableError']

/** Runs `work` and throws its errors as `PrivateFileError`s. Retries for two seconds after errors that may pass. */
export async function reporting<T>(path: PrivatePath, work: () => Promise<T>): Promise<T> {
  for (let triesLeft = 40; ; triesLeft--) {
    try {
      return await work()
    } catch (error) {
      const passes = error instanceof DOMException && passingErrors.includes(error.name)
      if (!passes || triesLeft === 0) throw fileError(path, error)
      await wait(50)
    }
  }
}

/** Converts an error of the browser into a `PrivateFileError` with its `reason`. */
export function fileError(path: PrivatePath, error: unknown): PrivateFileError {
  if (error instanceof PrivateFileError) return error
  const name = error instanceof DOMException ? error.name : ''
  const text = `${path}: ${error}`
  // `TypeMismatchError`: the path leads to a folder instead of a file, or the other way round.
  if (name === 'NotFoundError' || name === 'TypeMismatchError') return new PrivateFileError('not_found', text)
  return new PrivateFileError(name === 'QuotaExceededError' ? 'no_space' : 'failed', text)
}
