import { deviceTime } from '@/platform/calendar/device_time'

/** How long a file that was set aside stays, in case its data is needed after all. */
const setAsideFor = 7 * 24 * 60 * 60 * 1000

interface DatabaseFolder {
  readonly name: string
  /** When the database before was set aside; 0 for the first one. */
  readonly since: number
}

/** The name of the folder that has the database's present file; null when there is none. */
export async function findDatabaseFolder(fileName: string): Promise<string | null> {
  // Makes nothing: the first visit has better things to do.
  const databases = await openDatabases({ create: false }).catch((error) => {
    if (error instanceof DOMException && error.name === 'NotFoundError') return null
    // Otherwise nobody knows which one is the present: the first may have been set aside.
    throw error
  })
  if (!databases) return null
  const folders = await listFolders(databases, fileName)
  const now = deviceTime().getTime()
  // Each was set aside when the one before it in the list began.
  const outdated = folders.slice(1).filter((_, index) => now - (folders[index]?.since ?? now) > setAsideFor)
  await removeAll(databases, outdated)
  return folders[0]?.name ?? null
}

/** For when nobody may read any more what it holds. */
export async function removeDatabaseSetAside(fileName: string): Promise<void> {
  const databases = await openDatabases({ create: true })
  const [, ...others] = await listFolders(databases, fileName)
  await removeAll(databases, others)
}

/** Sets the present file aside: the next start makes a new one. */
export async function setDatabaseAside(fileName: string): Promise<void> {
  const databases = await openDatabases({ create: true })
  const [present] = await listFolders(databases, fileName)
  // The newest counts, also when the clock was ahead the last time.
  const since = Math.max(deviceTime().getTime(), (present?.since ?? 0) + 1)
  await databases.getDirectoryHandle(`${fileName}.${since}`, { create: true })
}

async function openDatabases(options: FileSystemGetDirectoryOptions): Promise<FileSystemDirectoryHandle> {
  const root = await navigator.storage.getDirectory()
  return root.getDirectoryHandle('databases', options)
}

/** The newest first. */
async function listFolders(
  databases: FileSystemDirectoryHandle,
  fileName: string,
): Promise<DatabaseFolder[]> {
  const folders: DatabaseFolder[] = []
  for await (const name of databases.keys()) {
    const since = name === fileName ? 0 : Number(name.replace(`${fileName}.`, ''))
    if (!Number.isNaN(since)) folders.push({ name, since })
  }
  return folders.sort((a, b) => b.since - a.since)
}

async function removeAll(databases: FileSystemDirectoryHandle, folders: DatabaseFolder[]): Promise<void> {
  // One that is still in use goes another time.
  for (const { name } of folders) await databases.removeEntry(name, { recursive: true }).catch(() => {})
}
