import { afterEach, describe, expect, it, vi } from 'vitest'
import { cdp } from 'vitest/browser'
import { Database } from './database'
import { findDatabaseFolder, setDatabaseAside } from './database_folder'
import { rememberError } from './early_worker'
import { schemaOf, type Tables } from './table'
import workerUrl from './test/database_worker.ts?worker&url'
import { startDatabaseWorker } from './test/start_database_worker'
import { Transactions } from './transactions'
import { WorkerConnection } from './worker_connection'

const tables: Tables<{ notes: { text: string } }> = {
  notes: { create: ['CREATE TABLE notes(text TEXT NOT NULL)'], hasFollowedRows: true },
}

/** The length of the header that SQLite's file pool writes in front of each file's content, in bytes. */
const fileHeader = 4096

let workers: Worker[] = []

function open(fileName: string, { version = 1, worker = startDatabaseWorker() } = {}) {
  workers.push(worker)
  const schema = schemaOf(version, tables)
  const database = new Database(new Transactions(new WorkerConnection({ fileName, schema }, worker)), tables)
  return {
    database,
    add: (text: string) => database.run('INSERT INTO notes VALUES(?)', [text]),
    notes: async () =>
      (await database.all<{ text: string }>('SELECT text FROM notes')).map(({ text }) => text),
    /** Ends the worker, as happens when its page is closed or reloaded. */
    die: () => worker.terminate(),
  }
}

afterEach(() => {
  for (const worker of workers) worker.terminate()
  workers = []
})

describe('a database file', () => {
  it('keeps committed changes when its page is closed, but nothing of an open transaction', async () => {
    const first = open('dying')
    await first.add('kept')
    await new Promise<void>((written) => {
      first.database.transaction(async () => {
        await first.add('lost')
        written()
        await new Promise(() => {})
      })
    })
    first.die()
    expect(await open('dying').notes()).toEqual(['kept'])
  })

  it('is waited for while the worker of the previous page still has it open', async () => {
    const before = open('reloaded')
    await before.add('kept')
    const after = open('reloaded').notes()
    setTimeout(before.die, 500)
    expect(await after).toEqual(['kept'])
  })

  it('stays intact and usable when a second window tries to open it', async () => {
    const first = open('shared')
    await first.add('one')
    await expect(open('shared').notes()).rejects.toMatchObject({ reason: 'in_use' })
    await first.add('two')
    first.die()
    expect(await open('shared').notes()).toEqual(['one', 'two'])
  })

  it('that has another schema version is refused and left unchanged', async () => {
    const first = open('version')
    await first.add('kept')
    first.die()
    const other = open('version', { version: 2 })
    await expect(other.notes()).rejects.toMatchObject({ reason: 'unreadable' })
    other.die()
    expect(await open('version').notes()).toEqual(['kept'])
  })

  it('that cannot be used is kept beside a new one, and deleted after a week', async () => {
    const write = async (text: string) => {
      const { add, notes, die } = open('aside')
      expect(await notes()).toEqual([])
      await add(text)
      die()
    }
    const content = async () => {
      const databases = await (await navigator.storage.getDirectory()).getDirectoryHandle('databases')
      const folders = []
      for await (const name of databases.keys()) if (name.startsWith('aside')) folders.push(name)
      const texts = folders.map(async (name) => (await filesOf(name)).map(({ handle }) => readText(handle)))
      return (await Promise.all((await Promise.all(texts)).flat())).join()
    }
    const day = 24 * 3_600_000
    const start = Date.now()
    const first = open('aside')
    await first.add('first words')
    vi.useFakeTimers({ toFake: ['Date'], now: start })
    await setDatabaseAside('aside')
    // The page can still use the old database until it reloads.
    expect(await first.notes()).toEqual(['first words'])
    first.die()
    await write('second words')
    // The clock was an hour ahead the first time, and has been corrected.
    vi.setSystemTime(start - day / 24)
    await setDatabaseAside('aside')
    await write('third words')
    vi.setSystemTime(start + 6 * day)
    await setDatabaseAside('aside')
    await write('present words')
    expect(await content()).toMatch(/(?=.*first words)(?=.*second words)(?=.*third words)/s)
    vi.setSystemTime(start + 8 * day)
    await findDatabaseFolder('aside')
    vi.useRealTimers()
    expect(await content()).not.toMatch(/first words|second words/)
    expect(await content()).toMatch(/(?=.*third words)(?=.*present words)/s)
  })

  it.each([
    ['UnknownError', 'StorageManager.prototype.getDirectory'],
    ['InvalidStateError', 'FileSystemFileHandle.prototype.createSyncAccessHandle'],
    ['NotReadableError', 'FileSystemSyncAccessHandle.prototype.read'],
    ['InvalidStateError', 'FileSystemSyncAccessHandle.prototype.getSize'],
  ])('can be used again after a temporary error of the browser: %s of %s', async (fault, operation) => {
    const before = open(operation)
    await before.add('old')
    before.die()
    await setDatabaseAside(operation)
    const present = open(operation)
    await present.add('kept')
    present.die()
    for (let time = 0; time < 2; time++) {
      // The operation fails only once. If the worker ignored the error, it would go on and open the old database.
      const worker = changedWorker(`
        const work = ${operation}
        ${operation} = () => {
          ${operation} = work
          throw new DOMException('for a while', '${fault}')
        }`)
      const failing = open(operation, { worker })
      await expect(failing.notes()).rejects.toMatchObject({ reason: 'failed' })
      failing.die()
    }
    expect(await open(operation).notes()).toEqual(['kept'])
  })

  it('overwrites changed and deleted data, after a restart if its page was closed too early', async () => {
    const first = open('forgetful')
    const content = async () =>
      (await Promise.all((await filesOf('forgetful')).map(({ handle }) => readText(handle)))).join()
    const isGone = (text: string) =>
      vi.waitFor(async () => expect(await content()).not.toContain(text), 10_000)
    await first.add(`long secret ${'x'.repeat(20_000)}`)
    await first.add('short secret')
    await first.add('last secret')
    await first.add('kept')
    await first.database.run("DELETE FROM notes WHERE text LIKE 'long%'")
    await isGone('long secret')
    await first.database.run("UPDATE notes SET text='other words' WHERE text LIKE 'short%'")
    await isGone('short secret')
    await first.database.run("DELETE FROM notes WHERE text LIKE 'last%'")
    expect(await content()).toContain('last secret')
    first.die()
    expect(await open('forgetful').notes()).toEqual(['other words', 'kept'])
    await isGone('secret')
    expect(await content()).toContain('kept')
  })

  it.each([
    ['is no database', 0, 'not a database'],
    ['has an unknown format', 44, '\0\0\0\t'],
    ['can only be read', 18, '\t'],
  ])('that is damaged is refused, and not deleted or shortened: it %s', async (name, position, data) => {
    const first = open(name)
    await first.add('x'.repeat(100_000))
    const written = async () => (await filesOf(name)).filter(({ size }) => size > fileHeader)
    // Waits until the log is empty. Otherwise its content would be used instead of the damaged bytes.
    await vi.waitFor(async () => expect(await written()).toHaveLength(1), 10_000)
    first.die()
    const [file] = await written()
    // The worker needs a moment to release the file.
    await vi.waitFor(() => file && damage(file.handle, position, data), 10_000)
    const before = await filesOf(name)
    await expect(open(name).add('more')).rejects.toMatchObject({ reason: 'unreadable' })
    expect((await filesOf(name)).map(({ size }) => size)).toEqual(before.map(({ size }) => size))
  })

  it('reports that the disk is full, and works again when there is space', async () => {
    const { add, notes, database } = open('full')
    await add('kept')
    const { usage = 0 } = await navigator.storage.estimate()
    const { origin } = location
    await cdp().send('Storage.overrideQuotaForOrigin', { origin, quotaSize: usage + 500_000 })
    const large = 'x'.repeat(2_000_000)
    await expect(add(large)).rejects.toMatchObject({ reason: 'no_space' })
    const transaction = database.transaction(async () => {
      await add('lost')
      await add(large).catch(() => {})
      await add('lost too')
    })
    await expect(transaction).rejects.toThrow()
    await cdp().send('Storage.overrideQuotaForOrigin', { origin })
    await add('again')
    expect(await notes()).toEqual(['kept', 'again'])
  })

  it('reports a failure if its worker has crashed before the first query', async () => {
    const script = new Blob(["throw new Error('gone')"], { type: 'text/javascript' })
    const worker = rememberError(new Worker(URL.createObjectURL(script)))
    await new Promise((failed) => worker.addEventListener('error', failed))
    await expect(open('early', { worker }).notes()).rejects.toMatchObject({ reason: 'failed' })
  })

  it('is reported as unsupported in a browser whose workers have no private files', async () => {
    const worker = changedWorker('delete FileSystemFileHandle.prototype.createSyncAccessHandle')
    await expect(open('old', { worker }).notes()).rejects.toMatchObject({ reason: 'unsupported' })
  })
})

/** Starts the database's worker, and runs `script` in it, which changes functions of the browser. */
function changedWorker(script: string): Worker {
  const whole = `import ${JSON.stringify(new URL(workerUrl, location.href).href)}\n${script}`
  return new Worker(URL.createObjectURL(new Blob([whole], { type: 'text/javascript' })), { type: 'module' })
}

async function filesOf(database: string): Promise<{ handle: FileSystemFileHandle; size: number }[]> {
  let folder = await navigator.storage.getDirectory()
  for (const name of ['databases', database, '.opaque']) folder = await folder.getDirectoryHandle(name)
  const files = []
  for await (const handle of folder.values()) {
    if (handle.kind === 'file') files.push({ handle, size: (await handle.getFile()).size })
  }
  return files
}

const readText = async (file: FileSystemFileHandle) => (await file.getFile()).text()

async function damage(file: FileSystemFileHandle, position: number, data: string): Promise<void> {
  const stream = await file.createWritable({ keepExistingData: true })
  await stream.write({ type: 'write', position: fileHeader + position, data })
  await stream.close()
}
