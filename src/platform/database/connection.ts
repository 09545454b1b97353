/** What SQLite gives back: integers beyond the safe range as bigint, byte strings as bytes. */
export type SqlValue = string | number | bigint | null | Uint8Array

/** What a statement can be given; truth values are stored as 0 and 1. */
export type SqlParameter = SqlValue | boolean

/** What a statement or a piece of work has changed, also through triggers. */
export interface Changes {
  readonly changedTables: readonly string[]
  /** The ids of the rows, for the tables whose rows are followed; absent when none of them changed. */
  readonly changedRows?: ReadonlyMap<string, readonly number[]>
}

export interface StatementResult extends Changes {
  readonly columns: readonly string[]
  /** The rows' values one after the other: a flat list crosses to the page faster than a list of rows. */
  readonly values: readonly SqlValue[]
  /** Rows inserted, updated or deleted by the statement itself. */
  readonly changes: number
}

/** Runs statements one at a time, in the order in which they are given. */
export interface Connection {
  /** A statement with a number belongs to that transaction: the first one begins it, "COMMIT" or "ROLLBACK" ends it. */
  execute(sql: string, values: readonly unknown[], transaction?: number): Promise<StatementResult>

  /** Runs a piece of `DatabaseWork` inside that transaction. Absent where the database is at hand anyway. */
  perform?(work: string, input: unknown, transaction: number): Promise<WorkResult>
}

export interface WorkResult extends Changes {
  readonly output: unknown
}

/** What a new file is filled with, and the version that an existing one must have. */
export interface Schema {
  readonly version: number
  readonly statements: readonly string[]
  /** The tables of which every changed row is told. */
  readonly followedTables?: readonly string[]
}
