import loadSqlite, { type Database, type Sqlite3Static } from '@sqlite.org/sqlite-wasm'
import { wait } from '../promises/wait'
import { DatabaseError } from './database_error'
import { findDatabaseFolder } from './database_folder'
import { engineCode } from './engine_code'
import { SqliteEngine } from './sqlite_engine'

/** The worker of a page that was just closed or reloaded can hold the file for some seconds more. */
const waitForFile = { retryAfterMs: 100, giveUpAfterMs: 5_000 }

/** The files that SQLite needs: the database, its write-ahead log, and the journal of the very first write. */
const filesNeeded = 3

/** The last error of the private file system, because SQLite itself only reports an "I/O error". */
let fileFault: unknown

// The SQLite library reads its settings from this global variable when it starts, so they have to be here before `load`
// is called.
Object.assign(globalThis, {
  sqlite3ApiConfig: {
    error: (...details: unknown[]) => {
      fileFault = details.find((detail) => detail instanceof Error)
    },
    warn: () => {},
    disable: { vfs: { kvvfs: true, opfs: true, 'opfs-vfs': true, 'opfs-wl': true } },
  },
})
/** `instantiateWasm` is no official setting of the library, so the library's types lack it. */
const load: (settings: {
  instantiateWasm(imports: WebAssembly.Imports, take: (engine: WebAssembly.Instance) => void): void
}) => Promise<Sqlite3Static> = loadSqlite
const loading = engineCode.then((code) =>
  load({ instantiateWasm: (imports, take) => take(new WebAssembly.Instance(code, imports)) }),
)
let opening: Promise<SqliteEngine> | undefined

/** Opens the worker's only database file, or returns it if it is open already. A call after a failure tries again. */
export function openFile(fileName: string, folder?: string): Promise<SqliteEngine> {
  const start = async () => open(fileName, folder ?? (await findDatabaseFolder(fileName)) ?? fileName)
  opening = opening ? opening.catch(start) : start()
  return opening
}

/** Opens the current database file. On the first visit there is none, and this creates none. */
export async function openExistingFile(fileName: string): Promise<void> {
  const folder = await findDatabaseFolder(fileName)
  if (folder) await openFile(fileName, folder)
}

async function open(fileName: string, folder: string): Promise<SqliteEngine> {
  const sqlite = await loading
  const database = await acquire(sqlite, fileName, folder)
  let hasBrowserFailed = false
  // A database that turns out damaged stays open until the page ends: closing it would remove its log.
  const engine = new SqliteEngine(sqlite, database, () => {
    const fault = fileFault
    fileFault = undefined
    hasBrowserFailed = true
    return isOutOfSpace(fault)
  })
  try {
    applySettings(engine)
  } catch (error) {
    // No other window has the file open at this point. So if the browser has not failed either, the file is damaged.
    const isDamaged = error instanceof DatabaseError && error.reason === 'failed' && !hasBrowserFailed
    throw isDamaged ? new DatabaseError('unreadable', error.message) : error
  }
  return engine
}

function applySettings(engine: SqliteEngine): void {
  // The exclusive lock comes first: without it the log would need memory shared between connections.
  for (const setting of [
    'locking_mode = exclusive',
    'journal_mode = wal',
    'synchronous = full',
    'temp_store = memory',
    // A negative size is in KiB. With many messages, most pages of an index are needed again and again.
    'cache_size = -32000',
    // What was deleted must not stay readable in the file.
    'secure_delete = on',
  ]) {
    engine.execute(`PRAGMA ${setting}`, [])
  }
}

async function acquire(sqlite: Sqlite3Static, fileName: string, folder: string): Promise<Database> {
  const options = {
    name: fileName,
    directory: `databases/${folder}`,
    initialCapacity: filesNeeded,
    // Without this option, the library deletes the database if it cannot open it.
    preserveOnInitFailure: true,
    forceReinitIfPreviouslyFailed: true,
  }
  const start = performance.now()
  for (;;) {
    try {
      const pool = await sqlite.installOpfsSAHPoolVfs(options)
      // The pool has fewer files than it needs if the disk was full at the very first start.
      await pool.reserveMinimumCapacity(filesNeeded)
      return new pool.OpfsSAHPoolDb(`/${fileName}`)
    } catch (error) {
      const fault = explain(error)
      if (fault.reason !== 'in_use' || performance.now() - start > waitForFile.giveUpAfterMs) throw fault
      await wait(waitForFile.retryAfterMs)
    }
  }
}

function explain(error: unknown): DatabaseError {
  const name = error instanceof Error ? error.name : ''
  const text = error instanceof Error ? error.message : String(error)
  if (name === 'NoModificationAllowedError') {
    return new DatabaseError('in_use', 'The database is open in another window.')
  }
  if (isOutOfSpace(error)) return new DatabaseError('no_space', `No space for the database: ${text}`)
  if (!('createSyncAccessHandle' in (globalThis.FileSystemFileHandle?.prototype ?? {}))) {
    return new DatabaseError('unsupported', 'This browser cannot keep private files for a worker.')
  }
  // Not `unreadable`: this may be a temporary error of the browser, which says nothing about the state of the file.
  return new DatabaseError('failed', `The database cannot be opened: ${name} ${text}`)
}

/**
 * Whether the error means a full disk. Chromium may then also write fewer bytes than it was given, which the SQLite
 * library reports as an "Unknown write() failure".
 */
function isOutOfSpace(error: unknown): boolean {
  return (
    error instanceof Error &&
    (error.name === 'QuotaExceededError' || error.message.includes('Unknown write() failure'))
  )
}
