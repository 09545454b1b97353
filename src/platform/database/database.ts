import { filter, map, type Observable } from 'rxjs'
import type { SqlParameter, StatementResult } from './connection'
import { DatabaseError } from './database_error'
import type { DatabaseWork } from './database_work'
import type { StatementRunner } from './statement_runner'
import type { NewRow, Row, RowChanges, Tables } from './table'
import { explainMisfits } from './text_limits'
import { watchedQuery } from './watched_query'

export interface RunResult {
  /** Rows inserted, updated or deleted by this statement alone; 0 for an ignored insert. */
  readonly changes: number
}

type TableOf<Schema> = keyof Schema & string

/**
 * One SQLite connection. Statements run one at a time. What is issued inside a transaction, also by other stores
 * called from there, takes part in it; all others wait until it has ended.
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

  /** Stores a row and answers it with what the table has filled in. */
  insert<Name extends TableOf<Schema>>(table: Name, row: NewRow<Schema[Name]>): Promise<Row<Schema[Name]>> {
    return this.write(table, row)
  }

  /** Null when a row with the same key is there, which stays as it is. */
  insertIfAbsent<Name extends TableOf<Schema>>(
    table: Name,
    row: NewRow<Schema[Name]>,
  ): Promise<Row<Schema[Name]> | null> {
    return this.write(table, row, () => 'ON CONFLICT DO NOTHING')
  }

  /** Stores a row, or changes the given columns of the one that has the same key. */
  upsert<Name extends TableOf<Schema>>(table: Name, row: NewRow<Schema[Name]>): Promise<Row<Schema[Name]>> {
    return this.write(table, row, (names) => `ON CONFLICT DO UPDATE SET ${names.map(toExcluded).join()}`)
  }

  /** Changes the row with that key and answers it as it stands then; null when there is none. */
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
   * All or nothing. A call inside another transaction joins it; when it fails, the whole fails. Wait inside for
   * statements only: everybody else waits for this one.
   */
  transaction<T>(body: () => Promise<T>): Promise<T> {
    return this.statements.transaction(body)
  }

  /** Runs work of many statements as one transaction, or as a part of the one around the call. */
  perform<Input, Output>(work: DatabaseWork<this, Input, Output>, input: Input): Promise<Output> {
    return this.transaction(async () => {
      const elsewhere = this.statements.perform(work.name, input)
      // The worker runs the same work, so it answers what this one answers.
      return elsewhere ? ((await elsewhere) as Output) : work.run(this, structuredClone(input))
    })
  }

  /** Reads now and after each commit that touched one of the tables; equal results are given once. */
  watch<T>(tables: readonly TableOf<Schema>[], read: () => Promise<T>): Observable<T> {
    return watchedQuery(this.statements.commits, tables, () => this.statements.outlive(read))
  }

  /**
   * The ids of the rows that each commit has inserted, changed or deleted, for a table with `hasFollowedRows`: for
   * those who hold many rows and would not read them all again. A `DELETE` without a condition is not told.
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
    // Null only where a row yields to another one, and there the caller reckons with it.
    return stored as Answer
  }

  private refuseMisfits<Name extends TableOf<Schema>>(table: Name, row: RowChanges<Schema[Name]>): void {
    const misfits = explainMisfits(this.tables[table].limits, row)
    if (misfits) throw new DatabaseError('invalid_data', `Invalid data for ${table}: ${misfits}.`)
  }
}

/** Undefined ones are left out. */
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
    // Who writes the statement vouches for the type of its rows.
    rows.push(row as Row)
  }
  return rows
}
