import { filter, map, type Observable } from 'rxjs'
import type { SqlParameter, StatementResult } from './connection'
import { DatabaseError } from './database_error'
import type { DatabaseWork } from './database_work'
import type { StatementRunner } from './statement_runner'
import type { NewRow, Row, RowChanges, Tables } from './table'
import { explainMisfits } from './text_limits'
import { watchedQuery } from './watched_query'

export interface RunResult {
  /** The number of rows that this statement itself has inserted, updated or deleted; 0 for an ignored insert. */
  readonly changes: number
}

type TableOf<Schema> = keyof Schema & string

/**
 * One SQLite connection, which runs one statement at a time. Statements that are issued inside a transaction, also by
 * other stores called from there, belong to it; all other statements wait until it has ended.
 */
export class Database<Schema> {
  constructor(
    private readonly statements: StatementRunner,
    private readonly tables: Tables<Schema>,
  ) {}

  async all<Row extends object>(sql: string, values: readonly SqlParameter[] = []): Promise<Row[]> {
    return toRows<Row>(await this.statements.execute(sql, values))
  }

  async first<Row extends object>(sql: string, values: readonly SqlParameter[] = []): Promise<Row | null> {
    return (await this.all<Row>(sql, values))[0] ?? null
  }

  async run(sql: string, values: readonly SqlParameter[] = []): Promise<RunResult> {
    const { changes } = await this.statements.execute(sql, values)
    return { changes }
  }

  /** Inserts a row and returns it as stored, including the columns that the table has filled in. */
  insert<Name extends TableOf<Schema>>(table: Name, row: NewRow<Schema[Name]>): Promise<Row<Schema[Name]>> {
    return this.write(table, row)
  }

  /** Inserts a row and returns it. If there is a row with the same key, leaves that row unchanged and returns null. */
  insertIfAbsent<Name extends TableOf<Schema>>(
    table: Name,
    row: NewRow<Schema[Name]>,
  ): Promise<Row<Schema[Name]> | null> {
    return this.write(table, row, () => 'ON CONFLICT DO NOTHING')
  }

  /** Inserts a row. If there is a row with the same key, changes the given columns of that row instead. */
  upsert<Name extends TableOf<Schema>>(table: Name, row: NewRow<Schema[Name]>): Promise<Row<Schema[Name]>> {
    return this.write(table, row, (names) => `ON CONFLICT DO UPDATE SET ${names.map(toExcluded).join()}`)
  }

  /** Updates the row with the given key and returns it as it is stored then; null if there is no such row. */
  async update<Name extends TableOf<Schema>>(
    table: Name,
    key: RowChanges<Schema[Name]>,
    changes: RowChanges<Schema[Name]>,
  ): Promise<Row<Schema[Name]> | null> {
    this.refuseMisfits(table, changes)
    const { names, values } = columnsOf(changes)
    const found = columnsOf(key)
    return this.first(
      `UPDATE ${table} SET ${names.map(equals).join()} WHERE ${found.names.map(equals).join(' AND ')} RETURNING *`,
      [...values, ...found.values],
    )
  }

  /**
   * Stores everything that the body writes, or nothing. A call inside another transaction joins it: if the inner one
   * fails, the outer one fails too. Await only statements in the body: all other code waits for the database meanwhile.
   */
  transaction<T>(body: () => Promise<T>): Promise<T> {
    return this.statements.transaction(body)
  }

  /** Runs a `DatabaseWork` as one transaction, or as part of the transaction around the call. */
  perform<Input, Output>(work: DatabaseWork<this, Input, Output>, input: Input): Promise<Output> {
    return this.transaction(async () => {
      const elsewhere = this.statements.perform(work.name, input)
      // The worker runs the same function, so its output has the same type.
      return elsewhere ? ((await elsewhere) as Output) : work.run(this, structuredClone(input))
    })
  }

  /** Emits the result of `read` now, and again whenever a commit to one of the tables has changed the result. */
  watch<T>(tables: readonly TableOf<Schema>[], read: () => Promise<T>): Observable<T> {
    return watchedQuery(this.statements.commits, tables, () => this.statements.outlive(read))
  }

  /**
   * Emits the ids of the rows that each commit has inserted, changed or deleted, for callers that hold many rows and
   * would not read them all again. The table needs `hasFollowedRows`. A `DELETE` without a condition may not be
   * reported.
   */
  watchRows(table: TableOf<Schema>): Observable<ReadonlySet<number>> {
    return this.statements.commits.pipe(
      map(({ rows }) => rows.get(table)),
      filter((ids) => ids !== undefined),
    )
  }

  /** Tells watchers that tables have changed, though no statement changed them. */
  notify(tables: readonly TableOf<Schema>[]): void {
    this.statements.notify(tables)
  }

  private async write<Name extends TableOf<Schema>, Answer extends Row<Schema[Name]> | null>(
    table: Name,
    row: NewRow<Schema[Name]>,
    onConflict: (names: readonly string[]) => string = () => '',
  ): Promise<Answer> {
    this.refuseMisfits(table, row)
    const { names, values } = columnsOf(row)
    const marks = names.map(() => '?').join()
    const stored = await this.first(
      `INSERT INTO ${table}(${names.join()}) VALUES(${marks}) ${onConflict(names)} RETURNING *`,
      values,
    )
    // Null only if an existing row has prevented the insert, which the return type of `insertIfAbsent` allows for.
    return stored as Answer
  }

  private refuseMisfits<Name extends TableOf<Schema>>(table: Name, row: RowChanges<Schema[Name]>): void {
    const misfits = explainMisfits(this.tables[table].limits, row)
    if (misfits) throw new DatabaseError('invalid_data', `Invalid data for ${table}: ${misfits}.`)
  }
}

/** Returns the names and values of a row's columns, without the undefined ones. */
function columnsOf(row: object) {
  const columns: [string, SqlParameter][] = Object.entries(row).filter(([, value]) => value !== undefined)
  return { names: columns.map(([name]) => name), values: columns.map(([, value]) => value) }
}

const equals = (column: string) => `${column}=?`
const toExcluded = (column: string) => `${column}=excluded.${column}`

function toRows<Row>({ columns, values }: StatementResult): Row[] {
  const rows: Row[] = []
  let next = 0
  while (next < values.length) {
    const row: Record<string, unknown> = {}
    for (const column of columns) row[column] = values[next++]
    // The caller, who has written the statement, is responsible for the type of its rows.
    rows.push(row as Row)
  }
  return rows
}
