import { firstValueFrom, take, toArray } from 'rxjs'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { AsyncVariable } from '../async_context/async_variable'
import { Database } from './database'
import { MemoryConnection } from './memory_connection'
import { schemaOf } from './table'
import { addNotes, type TestTables, tables } from './test/notes'
import { startDatabaseWorker } from './test/start_database_worker'
import { Transactions } from './transactions'
import { WorkerConnection } from './worker_connection'

const schema = schemaOf(1, tables)

/** In Chromium the real worker with a file, in Node the same engine in memory. */
function openDatabase(): Database<TestTables> {
  const connection =
    typeof window === 'undefined'
      ? new MemoryConnection(schema)
      : new WorkerConnection({ fileName: crypto.randomUUID(), schema }, startDatabaseWorker())
  return new Database(new Transactions(connection), tables)
}

const database = openDatabase()

beforeEach(async () => {
  for (const table of ['notes', 'anything', 'log']) await database.run(`DELETE FROM ${table}`)
})

const titles = async () =>
  (await database.all<{ title: string }>('SELECT title FROM notes ORDER BY id')).map(({ title }) => title)

const eventually = (check: () => void) => vi.waitFor(check, 10_000)

const pause = () => new Promise((resolve) => setTimeout(resolve, 1))

function gate() {
  let open = () => {}
  const opened = new Promise<void>((resolve) => {
    open = resolve
  })
  return { opened, open }
}

afterEach(() => {
  vi.useRealTimers()
})

describe('values', () => {
  it('come back as they were stored', async () => {
    const cases = [
      null,
      0,
      -1.5,
      1_700_000_000_000,
      Number.MAX_SAFE_INTEGER,
      BigInt('9007199254740993'),
      BigInt('-9223372036854775808'),
      '',
      'a\0b',
      '\uFEFFسلام 👋',
      new Uint8Array(),
      new Uint8Array([0, 255, 0]),
    ]
    for (const value of cases) {
      await database.run('INSERT INTO anything VALUES(?)', [value])
    }
    const rows = await database.all<{ value: unknown }>('SELECT value FROM anything ORDER BY rowid')
    expect(rows.map(({ value }) => value)).toEqual(cases)
    expect(await database.first('SELECT ? AS yes, typeof(?) AS kind', [true, new Uint8Array(2)])).toEqual({
      yes: 1,
      kind: 'blob',
    })
  })

  it('are refused when they are missing, rather than stored as null or as an earlier value', async () => {
    const insert = 'INSERT INTO notes(title, body) VALUES(?, ?)'
    await database.run(insert, ['first', 'secret'])
    await expect(database.run(insert, ['second'])).rejects.toThrow('takes 2 values, not 1')
    await expect(database.run("DELETE FROM notes; INSERT INTO notes(title) VALUES('x')")).rejects.toThrow(
      'Only one statement',
    )
    expect(await titles()).toEqual(['first'])
  })
})

describe('changes', () => {
  it('count only the rows that the statement itself has changed', async () => {
    const changes: number[] = []
    for (const sql of [
      "INSERT INTO notes(title) VALUES('a'), ('b')",
      "INSERT OR IGNORE INTO notes(title) VALUES('a')",
      "UPDATE notes SET body = 'x'",
      'SELECT * FROM notes',
      "UPDATE notes SET body = 'x' WHERE title = 'none'",
      'DELETE FROM notes',
    ]) {
      changes.push((await database.run(sql)).changes)
    }
    expect(changes).toEqual([2, 0, 2, 0, 0, 2])
  })
})

describe('rows', () => {
  it('are returned as they are stored; an update clears fields that are null, and skips undefined ones', async () => {
    const one = await database.insert('notes', { title: 'one', body: 'text' })
    expect(one).toEqual({ id: expect.any(Number), title: 'one', body: 'text', stars: 0 })
    expect(await database.insertIfAbsent('notes', { title: 'one', stars: 1 })).toBeNull()
    expect(await database.upsert('notes', { title: 'one', stars: 2 })).toEqual({ ...one, stars: 2 })
    const changed = await database.update('notes', { id: one.id }, { title: undefined, body: null })
    expect(changed).toEqual({ ...one, stars: 2, body: null })
    expect(await database.update('notes', { title: 'two' }, { stars: 3 })).toBeNull()
    await expect(database.insert('notes', { title: 'one' })).rejects.toMatchObject({ reason: 'constraint' })
    expect(await database.all('SELECT * FROM notes')).toEqual([changed])
  })

  it('are refused if texts are too short or too long, with an error that names all of them', async () => {
    const fine = await database.insert('notes', { title: '1234567890', body: '' })
    const wrong = { title: 'x', body: 'x'.repeat(21) }
    const message = 'Invalid data for notes: title takes 2 to 10 characters, body takes 0 to 20 characters.'
    for (const write of [
      () => database.insert('notes', wrong),
      () => database.insertIfAbsent('notes', wrong),
      () => database.upsert('notes', wrong),
      () => database.update('notes', { id: fine.id }, wrong),
    ]) {
      await expect(write()).rejects.toMatchObject({ reason: 'invalid_data', message })
    }
    expect(await database.all('SELECT * FROM notes')).toEqual([fine])
  })
})

describe('transactions', () => {
  it('include all statements that are issued inside, and keep all others waiting', async () => {
    const add = async (title: string) => {
      await pause()
      await database.insert('notes', { title })
    }
    const order: string[] = []
    const inside = database.transaction(async () => {
      await add('one')
      await database.transaction(() => add('two'))
      expect(await titles()).toEqual(['one', 'two'])
      await pause()
      order.push('inside')
    })
    const outside = titles().then((found) => {
      order.push('outside')
      return found
    })
    await inside
    expect(await outside).toEqual(['one', 'two'])
    expect(order).toEqual(['inside', 'outside'])
  })

  it('undo everything if a statement fails, and refuse later ones that were issued inside', async () => {
    const failure = gate()
    let straggler: Promise<unknown> | undefined
    const failed = database.transaction(async () => {
      await database.run("INSERT INTO notes(title) VALUES('a')")
      straggler = failure.opened.then(() => database.run("INSERT INTO notes(title) VALUES('late')"))
      await database.run("INSERT INTO notes(title) VALUES('a')")
    })
    await expect(failed).rejects.toMatchObject({ reason: 'constraint' })
    failure.open()
    await expect(straggler).rejects.toMatchObject({ reason: 'constraint' })
    expect(await titles()).toEqual([])
  })

  it('fail as a whole if a nested one fails, even if its error is caught', async () => {
    const outer = database.transaction(async () => {
      await database.run("INSERT INTO notes(title) VALUES('a')")
      await database.transaction(() => Promise.reject(new Error('inner'))).catch(() => {})
    })
    await expect(outer).rejects.toThrow('inner')
    expect(await titles()).toEqual([])
  })

  it('fail if their work throws synchronously', async () => {
    const failed = database.transaction(() => {
      throw new Error('at once')
    })
    await expect(failed).rejects.toThrow('at once')
    expect(await titles()).toEqual([])
  })

  it('do not include a statement that was scheduled inside but runs after the commit', async () => {
    const commit = gate()
    let later: Promise<unknown> | undefined
    await database.transaction(async () => {
      later = commit.opened.then(() => database.run("INSERT INTO notes(title) VALUES('later')"))
    })
    commit.open()
    await later
    expect(await titles()).toEqual(['later'])
  })

  it('fail if they wait for a statement that has lost its asynchronous context', async () => {
    await titles()
    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
    let lost: Promise<unknown> | undefined
    const outer = database.transaction(async () => {
      await database.run("INSERT INTO notes(title) VALUES('a')")
      lost = AsyncVariable.outside(() => database.run("INSERT INTO notes(title) VALUES('lost')"))
      await lost
    })
    const outcome = Promise.allSettled([outer])
    while (!lost) await pause()
    vi.advanceTimersByTime(10_000)
    expect(await outcome).toMatchObject([{ status: 'rejected', reason: { reason: 'stalled' } }])
    await expect(lost).rejects.toMatchObject({ reason: 'stalled' })
    expect(await titles()).toEqual([])
  })
})

describe('work of many statements', () => {
  it('is done completely or not at all, also within a transaction', async () => {
    const seen: (string | null)[][] = []
    database.watch(['notes'], () => titles()).subscribe((found) => seen.push(found))
    expect(await database.perform(addNotes, ['aa', 'bb'])).toBe(2)
    await expect(database.perform(addNotes, ['cc', 'aa'])).rejects.toMatchObject({ reason: 'constraint' })
    await expect(database.perform(addNotes, ['cc', 'x'])).rejects.toMatchObject({ reason: 'invalid_data' })
    const undone = database.transaction(async () => {
      expect(await database.perform(addNotes, ['cc'])).toBe(3)
      expect(await titles()).toEqual(['aa', 'bb', 'cc'])
      throw new Error('no longer wanted')
    })
    const waited = titles()
    await expect(undone).rejects.toThrow('no longer wanted')
    expect(await waited).toEqual(['aa', 'bb'])
    await eventually(() => expect(seen.at(-1)).toEqual(['aa', 'bb']))
  })
})

describe('watched queries', () => {
  it.each([
    "INSERT INTO notes(title) VALUES('old') ON CONFLICT(title) DO UPDATE SET stars = 5",
    "UPDATE notes SET stars = 5 WHERE title = 'old' RETURNING *",
    'DELETE FROM notes',
    'WITH found AS (SELECT id FROM notes) DELETE FROM notes WHERE id IN (SELECT id FROM found)',
    "REPLACE INTO notes(title) VALUES('old')",
  ])('notice the change made by: %s', async (sql) => {
    await database.run("INSERT INTO notes(title) VALUES('old')")
    const seen: unknown[] = []
    database.watch(['notes'], () => database.all('SELECT * FROM notes')).subscribe((rows) => seen.push(rows))
    await eventually(() => expect(seen).toHaveLength(1))
    await database.all(sql)
    await eventually(() => expect(seen).toHaveLength(2))
  })

  it('run once for each commit, also for changes made by a trigger, but not after a rollback', async () => {
    let readings = 0
    const seen: number[] = []
    const count = async () => {
      readings++
      return (await database.all('SELECT * FROM log')).length
    }
    const subscription = database.watch(['log'], count).subscribe((found) => seen.push(found))
    await eventually(() => expect(seen).toEqual([0]))

    await database.run("INSERT INTO notes(title) VALUES('a'), ('b'), ('c')")
    const undone = database.transaction(async () => {
      await database.run('DELETE FROM notes')
      throw new Error('never mind')
    })
    await expect(undone).rejects.toThrow('never mind')
    await database.transaction(async () => {
      await database.run("DELETE FROM notes WHERE title = 'a'")
      database.notify(['log'])
      await database.run("DELETE FROM notes WHERE title = 'b'")
      await pause()
    })
    await eventually(() => expect(seen).toEqual([0, 2]))
    expect(readings).toBe(2)

    database.notify(['log'])
    await titles()
    expect({ readings, seen }).toEqual({ readings: 3, seen: [0, 2] })

    subscription.unsubscribe()
    await database.run('DELETE FROM notes')
    expect(readings).toBe(3)
  })

  it('never emit an older result after a newer one, however slow a query is', async () => {
    const gates: ReturnType<typeof gate>[] = []
    const seen: (string | null)[][] = []
    const readSlowly = async () => {
      const found = await titles()
      const end = gate()
      gates.push(end)
      await end.opened
      return found
    }
    database.watch(['notes'], readSlowly).subscribe((found) => seen.push(found))
    await eventually(() => expect(gates).toHaveLength(1))
    await database.run("INSERT INTO notes(title) VALUES('a')")
    await database.run("INSERT INTO notes(title) VALUES('b')")
    gates[0]?.open()
    await eventually(() => expect(gates).toHaveLength(2))
    gates[1]?.open()
    await eventually(() => expect(seen).toEqual([[], ['a', 'b']]))
  })

  it('can be replaced by `watchRows`, which emits the ids of the rows that each commit has changed', async () => {
    const seen: number[][] = []
    database.watchRows('notes').subscribe((ids) => seen.push([...ids]))
    await database.run("INSERT INTO notes(id, title) VALUES(1, 'a'), (2, 'b')")
    const undone = database.transaction(async () => {
      await database.run('UPDATE notes SET stars = 1')
      throw new Error('never mind')
    })
    await expect(undone).rejects.toThrow('never mind')
    await database.transaction(async () => {
      await database.run('UPDATE notes SET stars = 2 WHERE id = 2')
      await database.perform(addNotes, ['cc', 'dd'])
      await database.run('DELETE FROM notes WHERE id < 3')
    })
    expect(seen).toEqual([
      [1, 2],
      [2, 3, 4, 1],
    ])
  })

  it('run inside of the transaction that surrounds them, and continue after it', async () => {
    const { later } = await database.transaction(async () => {
      await database.run("INSERT INTO notes(title) VALUES('a')")
      const watched = database.watch(['notes'], () => titles())
      expect(await firstValueFrom(watched)).toEqual(['a'])
      return { later: firstValueFrom(watched.pipe(take(2), toArray())) }
    })
    await titles()
    await database.run("INSERT INTO notes(title) VALUES('b')")
    expect(await later).toEqual([['a'], ['a', 'b']])
  })
})
