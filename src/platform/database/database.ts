import {
  type CompiledQuery,
  type DatabaseConnection,
  DefaultQueryExecutor,
  QueryCreator,
  SqliteAdapter,
  SqliteQueryCompiler,
} from 'kysely'
import { filter, map, type Observable } from 'rxjs'
import type { SqlParameter, StatementResult } from './connection'
import type { DatabaseWork } from './database_work'
import type { StatementRunner } from './statement_runner'
import type { Table, Tables } from './table'
import { checkTextLimits } from './text_limits'
import { watchedQuery } from './watched_query'

export interface RunResult {
  /** Rows inserted, updated or deleted by this statement alone; 0 for an ignored insert. */
  readonly changes: number
}

/** Something that is read when it is asked: a built query, or a function. */
export type Read<T> = { execute(): Promise<T> } | (() => Promise<T>)

/**
 * One SQLite connection. Statements run one at a time. What is issued inside a transaction, also by other stores
 * called from there, takes part in it; all others wait until it has ended.
 */
export class Database<Schema> {
  /** Typed statements: `database.query.selectFrom('chats')…`; `execute()` runs them here. */
  readonly query: QueryCreator<Schema>

  constructor(
    private readonly statements: StatementRunner,
    tables: Tables<Schema>,
  ) {
    this.query = new QueryCreator({ executor: this.createExecutor(tables) })
  }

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
  watch<T>(tables: readonly (keyof Schema & string)[], read: Read<T>): Observable<T> {
    const readNow = typeof read === 'function' ? read : () => read.execute()
    return watchedQuery(this.statements.commits, tables, () => this.statements.outlive(readNow))
  }

  /**
   * The ids of the rows that each commit has inserted, changed or deleted, for a table with `hasFollowedRows`: for
   * those who hold many rows and would not read them all again. A `DELETE` without a condition is not told.
   */
  watchRows(table: keyof Schema & string): Observable<ReadonlySet<number>> {
    return this.statements.commits.pipe(
      map(({ rows }) => rows.get(table)),
      filter((ids) => ids !== undefined),
    )
  }

  /** Tells watchers that tables have changed, though no statement changed them. */
  notify(tables: readonly (keyof Schema & string)[]): void {
    this.statements.notify(tables)
  }

  private createExecutor(tables: Tables<Schema>): DefaultQueryExecutor {
    const limits = new Map(
      Object.entries<Table<unknown>>(tables).map(([name, table]) => [name, table.limits]),
    )
    const connection: DatabaseConnection = {
      // The query builder's own functions lose the asynchronous context at their first wait. Up to here they have
      // not waited yet, so the statement still finds the transaction that it belongs to.
      executeQuery: async <Row>({ query, sql, parameters }: CompiledQuery) => {
        checkTextLimits(query, limits)
        const result = await this.statements.execute(sql, parameters)
        return {
          rows: toRows<Row>(result),
          numAffectedRows: BigInt(result.changes),
          insertId: result.lastInsertId,
        }
      },
      streamQuery: () => {
        throw new Error('Rows are read together: use execute()')
      },
    }
    return new DefaultQueryExecutor(new SqliteQueryCompiler(), new SqliteAdapter(), {
      provideConnection: (use) => use(connection),
    })
  }
}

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
