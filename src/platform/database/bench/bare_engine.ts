/** The baseline of the benchmark: reads the same pages of messages with SQLite's own interface, inside its worker. */
import loadSqlite from '@sqlite.org/sqlite-wasm'
import { conversation, fill, pageSize, positionOf, schema } from './message_table'

const ready = loadSqlite().then(({ oo1 }) => {
  const database = new oo1.DB(':memory:')
  for (const statement of [...schema.statements, fill]) database.exec(statement)
  return database.prepare(
    `SELECT * FROM messages WHERE conversation = ? AND position < ? ORDER BY position DESC LIMIT ${pageSize}`,
  )
})

/** Reads page `n` and answers how many milliseconds that took. */
addEventListener('message', async ({ data: n }: MessageEvent<number>) => {
  const statement = await ready
  const start = performance.now()
  const columns = statement.getColumnNames()
  statement.bind([conversation, positionOf(n)])
  const rows = []
  while (statement.step()) {
    const values = statement.get([])
    rows.push(Object.fromEntries(columns.map((column, i) => [column, values[i]])))
  }
  statement.reset()
  postMessage(rows.length === pageSize ? performance.now() - start : Number.NaN)
})
