import loadSqlite, { type Sqlite3Static } from '@sqlite.org/sqlite-wasm'
import type { Connection, Schema, StatementResult } from './connection'
import { SqliteEngine } from './sqlite_engine'

let loading: Promise<Sqlite3Static> | undefined

/** A new, empty database that lives as long as this object: for tests. */
export class MemoryConnection implements Connection {
  private readonly engine: Promise<SqliteEngine>

  constructor(schema: Schema) {
    this.engine = openInMemory(schema)
  }

  async execute(sql: string, values: readonly unknown[], transaction?: number): Promise<StatementResult> {
    return (await this.engine).execute(sql, values, transaction)
  }
}

async function openInMemory(schema: Schema): Promise<SqliteEngine> {
  loading ??= loadSqlite()
  const sqlite = await loading
  const engine = new SqliteEngine(sqlite, new sqlite.oo1.DB(':memory:'))
  engine.applySchema(schema)
  return engine
}
