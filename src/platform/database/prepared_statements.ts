import type { Database, PreparedStatement as Handle, Sqlite3Static } from '@sqlite.org/sqlite-wasm'
import type { SqlValue } from './connection'

/**
 * SQLite's C functions without the library's conversions, which make reading a page of messages several times slower.
 */
interface RawFunctions {
  sqlite3_bind_null(statement: number, index: number): number
  sqlite3_bind_int(statement: number, index: number, value: number): number
  sqlite3_bind_int64(statement: number, index: number, value: bigint): number
  sqlite3_bind_double(statement: number, index: number, value: number): number
  sqlite3_bind_text(statement: number, index: number, text: number, length: number, free: number): number
  sqlite3_bind_blob(statement: number, index: number, bytes: number, length: number, free: number): number
  sqlite3_step(statement: number): number
  sqlite3_reset(statement: number): number
  sqlite3_column_type(statement: number, column: number): number
  sqlite3_column_int64(statement: number, column: number): bigint
  sqlite3_column_double(statement: number, column: number): number
  sqlite3_column_text(statement: number, column: number): number
  sqlite3_column_blob(statement: number, column: number): number
  sqlite3_column_bytes(statement: number, column: number): number
}

const maxKept = 300
const utf8 = new TextDecoder('utf-8', { ignoreBOM: true })

/** A cache of the prepared statements of one open database, by their SQL text. */
export class PreparedStatements {
  private readonly kept = new Map<string, PreparedStatement>()
  private writes = new Set<string>()

  constructor(
    private readonly sqlite: Sqlite3Static,
    private readonly database: Database,
  ) {
    const { SQLITE_INSERT, SQLITE_UPDATE, SQLITE_DELETE, SQLITE_OK } = sqlite.capi
    // While SQLite prepares a statement, it calls this function for every table that the statement or its triggers can
    // write. The update hook would not be enough, because SQLite does not call it when a whole table is emptied.
    sqlite.capi.sqlite3_set_authorizer(
      database,
      (_context, action, table) => {
        if (table && (action === SQLITE_INSERT || action === SQLITE_UPDATE || action === SQLITE_DELETE)) {
          this.writes.add(table)
        }
        return SQLITE_OK
      },
      0,
    )
  }

  get(sql: string): PreparedStatement {
    const kept = this.kept.get(sql)
    if (kept) {
      // A map keeps the order of insertion, so the least recently used statement comes first.
      this.kept.delete(sql)
      this.kept.set(sql, kept)
      return kept
    }
    this.writes = new Set()
    const handle = this.database.prepare(sql)
    const statement = new PreparedStatement(this.sqlite, this.database, handle, [...this.writes])
    if (sql.slice(statement.sql.length).trim() !== '') {
      statement.finalize()
      throw new Error('Only one statement can be run at a time')
    }
    this.kept.set(sql, statement)
    if (this.kept.size > maxKept) this.forgetOldest()
    return statement
  }

  /** Empties the cache after a change of the schema, because "select *" then returns other columns. */
  clear(): void {
    for (const statement of this.kept.values()) statement.finalize()
    this.kept.clear()
  }

  private forgetOldest(): void {
    for (const [sql, statement] of this.kept) {
      statement.finalize()
      this.kept.delete(sql)
      return
    }
  }
}

export class PreparedStatement {
  readonly sql: string
  readonly columns: readonly string[]
  private readonly pointer: number
  private readonly parameterCount: number
  private readonly raw: RawFunctions

  constructor(
    private readonly sqlite: Sqlite3Static,
    private readonly database: Database,
    private readonly handle: Handle,
    /** Every table that the statement or its triggers can write. */
    readonly writes: readonly string[],
  ) {
    this.pointer = handle.pointer ?? 0
    this.raw = sqlite.wasm.exports
    this.sql = sqlite.capi.sqlite3_sql(handle)
    this.columns = handle.columnCount > 0 ? handle.getColumnNames() : []
    this.parameterCount = handle.parameterCount
  }

  finalize(): void {
    this.handle.finalize()
  }

  /** Runs the statement to its end and returns the values of all rows in one flat list. */
  run(values: readonly unknown[]): SqlValue[] {
    if (values.length !== this.parameterCount) {
      throw new Error(`The statement takes ${this.parameterCount} values, not ${values.length}`)
    }
    const { checkRc } = this.sqlite.oo1.DB
    for (const [i, value] of values.entries()) checkRc(this.database, this.bind(i + 1, value))

    const { SQLITE_ROW, SQLITE_DONE } = this.sqlite.capi
    const found: SqlValue[] = []
    try {
      let outcome = this.raw.sqlite3_step(this.pointer)
      while (outcome === SQLITE_ROW) {
        for (let column = 0; column < this.columns.length; column++) found.push(this.readColumn(column))
        outcome = this.raw.sqlite3_step(this.pointer)
      }
      if (outcome !== SQLITE_DONE) checkRc(this.database, outcome)
      return found
    } finally {
      this.raw.sqlite3_reset(this.pointer)
    }
  }

  private bind(index: number, value: unknown): number {
    const { raw, pointer } = this
    const { wasm, capi } = this.sqlite
    switch (typeof value) {
      case 'string': {
        const [text, length] = wasm.allocCString(value, true)
        return raw.sqlite3_bind_text(pointer, index, text, length, capi.SQLITE_WASM_DEALLOC)
      }
      case 'number':
        if ((value | 0) === value) return raw.sqlite3_bind_int(pointer, index, value)
        if (Number.isSafeInteger(value)) return raw.sqlite3_bind_int64(pointer, index, BigInt(value))
        return raw.sqlite3_bind_double(pointer, index, value)
      case 'bigint':
        if (BigInt.asIntN(64, value) !== value) throw new Error('The integer has more than 64 bits')
        return raw.sqlite3_bind_int64(pointer, index, value)
      case 'boolean':
        return raw.sqlite3_bind_int(pointer, index, value ? 1 : 0)
    }
    if (value === null) return raw.sqlite3_bind_null(pointer, index)
    if (value instanceof Uint8Array) {
      const bytes = wasm.allocFromTypedArray(value)
      return raw.sqlite3_bind_blob(pointer, index, bytes, value.length, capi.SQLITE_WASM_DEALLOC)
    }
    // An absent value must not become NULL by accident.
    throw new Error(`Value ${index} is ${typeof value}, which cannot be stored`)
  }

  private readColumn(column: number): SqlValue {
    const { raw, pointer } = this
    const { capi, wasm } = this.sqlite
    switch (raw.sqlite3_column_type(pointer, column)) {
      case capi.SQLITE_NULL:
        return null
      case capi.SQLITE_INTEGER: {
        const value = raw.sqlite3_column_double(pointer, column)
        return Number.isSafeInteger(value) ? value : raw.sqlite3_column_int64(pointer, column)
      }
      case capi.SQLITE_FLOAT:
        return raw.sqlite3_column_double(pointer, column)
      case capi.SQLITE_TEXT: {
        const start = raw.sqlite3_column_text(pointer, column)
        const end = start + raw.sqlite3_column_bytes(pointer, column)
        return utf8.decode(wasm.heap8u().subarray(start, end))
      }
      default: {
        const start = raw.sqlite3_column_blob(pointer, column)
        return wasm.heap8u().slice(start, start + raw.sqlite3_column_bytes(pointer, column))
      }
    }
  }
}
