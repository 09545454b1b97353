import { EMPTY } from 'rxjs'
import { ChangeSet } from './change_set'
import type { StatementResult } from './connection'
import type { SqliteEngine } from './sqlite_engine'
import type { StatementRunner } from './statement_runner'

/** Runs the statements of one `DatabaseWork` inside the database's worker, as part of the page's open transaction. */
export class WorkerStatements implements StatementRunner {
  readonly commits = EMPTY
  readonly changes = new ChangeSet()
  private failure: { error: unknown } | undefined

  constructor(
    private readonly engine: SqliteEngine,
    private readonly id: number,
  ) {}

  async execute(sql: string, values: readonly unknown[]): Promise<StatementResult> {
    this.refuseIfFailed()
    const result = this.engine.execute(sql, values, this.id)
    this.changes.add(result)
    return result
  }

  async transaction<T>(body: () => Promise<T>): Promise<T> {
    this.refuseIfFailed()
    try {
      return await body()
    } catch (error) {
      this.failure ??= { error }
      throw error
    }
  }

  perform(): null {
    return null
  }

  notify(tables: readonly string[]): void {
    this.changes.add({ changedTables: tables })
  }

  outlive<T>(work: () => T): T {
    return work()
  }

  /** Throws if an inner transaction has failed, even if its error was caught: everything has to be undone then. */
  refuseIfFailed(): void {
    if (this.failure) throw this.failure.error
  }
}
