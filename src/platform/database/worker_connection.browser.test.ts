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

/** In front of each file's content the pool of access handles keeps its name. */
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
    /** As a page does that is closed or reloaded. */
    die: () => worker.terminate(),
  }
}

afterEach(() => {
  for (const worker of workers) worker.terminate()
  workers = []
})

describe('a database file', () => {
  it('keeps what was committed when its page dies, and nothing of an open transaction', async () => {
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

  it('is waited for while the worker of the page before still holds it', async () => {
    const before = open('reloaded')
    await before.add('kept')
    const after = open('reloaded').notes()
    setTimeout(before.die, 500)
    expect(await after).toEqual(['kept'])
  })

  it('stays whole and in use when a second window asks for it', async () => {
    const first = open('shared')
    await first.add('one')
    await expect(open('shared').notes()).rejects.toMatchObject({ reason: 'in_use' })
    await first.add('two')
    first.die()
    expect(await open('shared').notes()).toEqual(['one', 'two'])
  })

  it('of another schema version is refused and left as it is', async () => {
    const first = open('version')
    await first.add('kept')
    first.die()
    const other = open('version', { version: 2 })
    await expect(other.notes()).rejects.toMatchObject({ reason: 'unreadable' })
    other.die()
    expect(await open('version').notes()).toEqual(['kept'])
  })

  it('that cannot be used is set aside for a new one, and goes after a week', async () => {
    const folders = async () => {
      const databases = await (await navigator.storage.getDirectory()).getDirectoryHandle('databases')
      let count = 0
      for await (const name of databases.keys()) if (name.startsWith('aside')) count++
      return count
    }
    const first = open('aside')
    await first.add('one')
    await setDatabaseAside('aside')
    // It still lies there, in the hands of the page that is about to end.
    expect(await first.notes()).toEqual(['one'])
    first.die()
    const second = open('aside')
    expect(await second.notes()).toEqual([])
    await second.add('two')
    second.die()
    // The clock was ahead the first time.
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() - 3_600_000 })
    await setDatabaseAside('aside')
    expect([await open('aside').notes(), await folders()]).toEqual([[], 2])
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 8 * 24 * 3_600_000 })
    await findDatabaseFolder('aside')
    vi.useRealTimers()
    expect(await folders()).toBe(1)
  })

  it('forgets what was changed or deleted, also what its page had no time to overwrite', async () => {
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

  it('that is damaged is refused and left as it is', async () => {
    const first = open('damaged')
    await first.add('x'.repeat(100_000))
    first.die()
    const files = (await filesOf('damaged')).filter(({ size }) => size > fileHeader)
    // The worker needs a moment to let go of them.
    await vi.waitFor(() => Promise.all(files.map(damage)), 10_000)
    const before = await filesOf('damaged')
    await expect(open('damaged').notes()).rejects.toMatchObject({ reason: 'unreadable' })
    expect((await filesOf('damaged')).map(({ size }) => size)).toEqual(before.map(({ size }) => size))
  })

  it('that finds no more space says so, and takes up again when there is some', async () => {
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

  it('is given up when its worker has ended before anybody asked', async () => {
    const script = new Blob(["throw new Error('gone')"], { type: 'text/javascript' })
    const worker = rememberError(new Worker(URL.createObjectURL(script)))
    await new Promise((failed) => worker.addEventListener('error', failed))
    await expect(open('early', { worker }).notes()).rejects.toMatchObject({ reason: 'failed' })
  })

  it('is not possible in a browser without private files for workers', async () => {
    const script = `import ${JSON.stringify(new URL(workerUrl, location.href).href)}
      delete FileSystemFileHandle.prototype.createSyncAccessHandle`
    const url = URL.createObjectURL(new Blob([script], { type: 'text/javascript' }))
    const worker = new Worker(url, { type: 'module' })
    await expect(open('old', { worker }).notes()).rejects.toMatchObject({ reason: 'unsupported' })
  })
})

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

async function damage({ handle }: { handle: FileSystemFileHandle }): Promise<void> {
  const stream = await handle.createWritable({ keepExistingData: true })
  await stream.write({ type: 'write', position: fileHeader, data: 'not a database' })
  await stream.close()
}
