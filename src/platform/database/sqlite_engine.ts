import type { Database, Sqlite3Static } from '@sqlite.org/sqlite-wasm'
import type { Schema, StatementResult } from './connection'
import { DatabaseError, type DatabaseFault } from './database_error'
import { PreparedStatements } from './prepared_statements'

/** One open SQLite database with synchronous functions: used inside the database's worker, or in memory for tests. */
export class SqliteEngine {
  private readonly statements: PreparedStatements
  private transaction: number | undefined
  private changedRows: Map<string, number[]> | undefined
  /** Whether the log may hold data. At first it may, because an earlier page can have left some. */
  private isLogUsed = true

  constructor(
    private readonly sqlite: Sqlite3Static,
    private readonly database: Database,
    /** Returns whether a full disk caused the last file error, for which SQLite itself only reports an "I/O error". */
    private readonly isOutOfSpace: () => boolean = () => false,
  ) {
    this.statements = new PreparedStatements(sqlite, database)
  }

  /** Creates the tables in a new file. Throws if the file has another schema version, and leaves it unchanged. */
  applySchema({ version, statements, followedTables = [] }: Schema): void {
    if (followedTables.length > 0) this.follow(new Set(followedTables))
    const [stored] = this.execute('PRAGMA user_version', []).values
    if (stored === version) return
    if (stored !== 0) {
      throw new DatabaseError(
        'unreadable',
        `The schema version changed from ${stored} to ${version} without an upgrade strategy.`,
      )
    }
    const script = ['BEGIN', ...statements, `PRAGMA user_version = ${version}`, 'COMMIT'].join(';\n')
    try {
      this.database.exec(script)
    } catch (error) {
      this.rollBack()
      throw this.explain(error, 'the schema')
    }
  }

  execute(sql: string, values: readonly unknown[], transaction?: number): StatementResult {
    if (transaction !== undefined) this.enter(transaction)
    const { capi } = this.sqlite
    this.changedRows = undefined
    try {
      const statement = this.statements.get(sql)
      const before = capi.sqlite3_total_changes(this.database)
      const rows = statement.run(values)
      const changed = capi.sqlite3_total_changes(this.database) !== before
      if (changed) this.isLogUsed = true
      if (statement.writes.includes('sqlite_master')) this.statements.clear()
      return {
        columns: statement.columns,
        values: rows,
        // If this statement has changed nothing, `sqlite3_changes` still returns the count of an earlier one.
        changes: changed ? capi.sqlite3_changes(this.database) : 0,
        changedTables: changed ? statement.writes : [],
        changedRows: this.changedRows,
      }
    } catch (error) {
      // Ends a transaction whose commit has failed. Otherwise the next statements would become a part of it.
      if (sql === 'COMMIT') this.rollBack()
      throw this.explain(error, sql)
    }
  }

  /** Whether the log may still hold the old content of rows that were deleted or changed. */
  get hasLog(): boolean {
    return this.isLogUsed
  }

  /**
   * Writes the log into the database file and truncates the log (a checkpoint), so that deleted data is gone from both.
   * Does nothing while a transaction is open.
   */
  emptyLog(): void {
    if (this.isInTransaction) return
    this.execute('PRAGMA wal_checkpoint(truncate)', [])
    this.isLogUsed = false
  }

  private follow(tables: ReadonlySet<string>): void {
    const note = (_context: number, _operation: number, _database: string, table: string, id: bigint) => {
      if (!tables.has(table)) return
      this.changedRows ??= new Map()
      const ids = this.changedRows.get(table)
      if (ids) ids.push(Number(id))
      else this.changedRows.set(table, [Number(id)])
    }
    this.sqlite.capi.sqlite3_update_hook(this.database, note, 0)
  }

  private enter(transaction: number): void {
    if (this.transaction === transaction) {
      this.refuseIfUndone()
    } else {
      this.execute('BEGIN', [])
      this.transaction = transaction
    }
  }

  /**
   * Throws if SQLite has rolled back the open transaction by itself, as it may on a full disk. Otherwise the remaining
   * statements would be stored without the earlier ones.
   */
  private refuseIfUndone(): void {
    if (!this.isInTransaction) {
      throw new DatabaseError('failed', 'The transaction was undone by an earlier fault.')
    }
  }

  private rollBack(): void {
    if (this.isInTransaction) this.execute('ROLLBACK', [])
  }

  private get isInTransaction(): boolean {
    return this.sqlite.capi.sqlite3_get_autocommit(this.database) === 0
  }

  private explain(error: unknown, sql: string): DatabaseError {
    const text = error instanceof Error ? error.message : String(error)
    // The low byte is the kind of the error. The other bits describe it in more detail.
    const kind = error instanceof this.sqlite.SQLite3Error ? error.resultCode & 0xff : 0
    return new DatabaseError(this.reasonOf(kind), `${text}, in: ${sql.slice(0, 300)}`)
  }

  private reasonOf(kind: number): DatabaseFault {
    const { capi } = this.sqlite
    switch (kind) {
      case capi.SQLITE_CONSTRAINT:
        return 'constraint'
      case capi.SQLITE_FULL:
        return 'no_space'
      case capi.SQLITE_NOTADB:
      case capi.SQLITE_CORRUPT:
      // The file's header says that only newer versions of SQLite may write the file.
      case capi.SQLITE_READONLY:
        return 'unreadable'
      case capi.SQLITE_IOERR:
      case capi.SQLITE_CANTOPEN:
        return this.isOutOfSpace() ? 'no_space' : 'failed'
      default:
        return 'failed'
    }
  }
}
