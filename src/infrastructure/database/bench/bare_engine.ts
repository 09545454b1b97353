/**
 * The baseline of the benchmark: runs the statements of the database layer directly in SQLite, on a file that is filled
 * in the same way.
 */
import loadSqlite from '@sqlite.org/sqlite-wasm'
import type { SqlValue } from '@/platform/database/connection'
import { appSchema } from '../app_database'
import { fill } from './many_messages'

export type Statements = readonly (readonly [sql: string, values: readonly SqlValue[]])[]

const ready = loadSqlite().then(async (sqlite) => {
  const pool = await sqlite.installOpfsSAHPoolVfs({ name: 'bare', directory: 'bare', initialCapacity: 3 })
  const database = new pool.OpfsSAHPoolDb('/bare')
  const settings = ['locking_mode=exclusive', 'journal_mode=wal', 'synchronous=full', 'cache_size=-32000']
  for (const setting of settings) database.exec(`PRAGMA ${setting}`)
  for (const statement of [...appSchema.statements, ...fill]) database.exec(statement)
  return { database, prepared: new Map<string, ReturnType<typeof database.prepare>>() }
})

/** Runs the statements in one transaction, and answers how many milliseconds that has taken. */
addEventListener('message', async ({ data: statements }: MessageEvent<Statements>) => {
  const { database, prepared } = await ready
  for (const [sql] of statements) if (!prepared.has(sql)) prepared.set(sql, database.prepare(sql))
  const start = performance.now()
  database.exec('BEGIN')
  for (const [sql, values] of statements) {
    const statement = prepared.get(sql)
    if (!statement) continue
    if (values.length > 0) statement.bind([...values])
    while (statement.step()) statement.get({})
    statement.reset()
  }
  database.exec('COMMIT')
  postMessage(performance.now() - start)
})
