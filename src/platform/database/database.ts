import type { Kysely } from 'kysely'
import type { Observable } from 'rxjs'

export type SqlValue = string | number | bigint | null | Uint8Array

export interface RunResult {
  /** Rows inserted, updated or deleted by this statement alone; 0 for an ignored insert. */
  changes: number
}

/** Something that is read when it is asked: a built query, or a function. */
export type Read<T> = { execute(): Promise<T> } | (() => Promise<T>)

/**
 * One SQLite connection in a worker. Statements run one at a time. What is issued inside a transaction, also by
 * other stores called from there, takes part in it; all others wait until it has ended.
 */
export interface Database<Schema> {
  /** Typed statements: `database.query.selectFrom('chats')…`; `execute()` runs them here. */
  readonly query: Kysely<Schema>

  all<Row>(sql: string, values?: readonly SqlValue[]): Promise<Row[]>
  first<Row>(sql: string, values?: readonly SqlValue[]): Promise<Row | null>
  run(sql: string, values?: readonly SqlValue[]): Promise<RunResult>

  /** All or nothing. A call inside another transaction joins it. */
  transaction<T>(body: () => Promise<T>): Promise<T>

  /** Reads now and after each commit that touched one of the tables. */
  watch<T>(tables: readonly (keyof Schema & string)[], read: Read<T>): Observable<T>

  /** Tells watchers that tables have changed, for writes that the database cannot attribute itself. */
  notify(tables: readonly (keyof Schema & string)[]): void
}
