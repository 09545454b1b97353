/** What SQLite gives back: integers beyond the safe range as bigint, byte strings as bytes. */
export type SqlValue = string | number | bigint | null | Uint8Array

/** A value that can be bound to a statement; booleans are stored as 0 and 1. */
export type SqlParameter = SqlValue | boolean

/**
 * What a statement or a `DatabaseWork` has changed, also through triggers. A table that a trigger could have changed is
 * listed, too.
 */
export interface Changes {
  readonly changedTables: readonly string[]
  /**
   * The ids of the changed rows by table, for tables with `hasFollowedRows`; absent or empty if SQLite has reported
   * none.
   */
  readonly changedRows?: ReadonlyMap<string, readonly number[]>
}

export interface StatementResult extends Changes {
  readonly columns: readonly string[]
  /** The values of all rows in one flat list, which is transferred to the page faster than a list of rows. */
  readonly values: readonly SqlValue[]
  /** The number of rows that the statement itself has inserted, updated or deleted. */
  readonly changes: number
}

/** Runs statements one at a time, in the order in which they are given. */
export interface Connection {
  /**
   * Runs a statement. `transaction` is the number of the transaction to which the statement belongs, if any. The first
   * statement with a new number begins the transaction; "COMMIT" or "ROLLBACK" ends it.
   */
  execute(sql: string, values: readonly unknown[], transaction?: number): Promise<StatementResult>

  /** Runs a `DatabaseWork` by name inside the transaction. Absent without a worker: then the caller runs the work. */
  perform?(work: string, input: unknown, transaction: number): Promise<WorkResult>
}

export interface WorkResult extends Changes {
  readonly output: unknown
}

/** The statements that create the tables in a new file, and the version that an existing file must have. */
export interface Schema {
  readonly version: number
  readonly statements: readonly string[]
  /** The tables whose changed rows are reported in `changedRows`. */
  readonly followedTables?: readonly string[]
}
