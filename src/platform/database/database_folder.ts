import { deviceTime } from '@/platform/calendar/device_time'

/** How long a database that was set aside is kept, in milliseconds, in case its data is needed after all. */
const setAsideFor = 7 * 24 * 60 * 60 * 1000

interface DatabaseFolder {
  readonly name: string
  /** When the previous database was set aside and this one began, in milliseconds since 1970; 0 for the first one. */
  readonly since: number
}

/**
 * Returns the name of the folder for the current database, which may still be empty; null if there is none. Deletes
 * outdated databases.
 */
export async function findDatabaseFolder(fileName: string): Promise<string | null> {
  // Does not create the folder, which would only slow down the first visit.
  const databases = await openDatabases({ create: false }).catch((error) => {
    if (error instanceof DOMException && error.name === 'NotFoundError') return null
    // After any other error, the current folder is unknown. If this returned null, the caller would open the first
    // folder, which may have been set aside.
    throw error
  })
  if (!databases) return null
  const folders = await listFolders(databases, fileName)
  const now = deviceTime().getTime()
  // The newest comes first, so each database was set aside when the one before it in the list began.
  const outdated = folders.slice(1).filter((_, index) => now - (folders[index]?.since ?? now) > setAsideFor)
  await removeAll(databases, outdated)
  return folders[0]?.name ?? null
}

/** Deletes the databases that were set aside: after signing out, for example, nobody may read them any more. */
export async function removeDatabaseSetAside(fileName: string): Promise<void> {
  const databases = await openDatabases({ create: true })
  const [, ...others] = await listFolders(databases, fileName)
  await removeAll(databases, others)
}

/** Sets the present file aside: the next start makes a new one. */
export async function setDatabaseAside(fileName: string): Promise<void> {
  const databases = await openDatabases({ create: true })
  const [present] = await listFolders(databases, fileName)
  // The folder with the latest time counts as the present one. So the new one needs a later time, even if the clock was
  // ahead when the last one was created.
  const since = Math.max(deviceTime().getTime(), (present?.since ?? 0) + 1)
  await databases.getDirectoryHandle(`${fileName}.${since}`, { create: true })
}

async function openDatabases(options: FileSystemGetDirectoryOptions): Promise<FileSystemDirectoryHandle> {
  const root = await navigator.storage.getDirectory()
  return root.getDirectoryHandle('databases', options)
}

/** Returns the folders of this database, the newest first. */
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
  // A folder that is still in use cannot be deleted yet. The next call tries again.
  for (const { name } of folders) await databases.removeEntry(name, { recursive: true }).catch(() => {})
}
