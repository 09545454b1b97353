import type { Observable } from 'rxjs'
import type { ChangeSet } from './change_set'
import type { StatementResult } from './connection'

/** Runs statements one after another. Those that are issued inside a transaction belong to it. */
export interface StatementRunner {
  /** Emits what each commit has changed. Emits nothing in the database's worker, because the page commits. */
  readonly commits: Observable<ChangeSet>

  execute(sql: string, values: readonly unknown[]): Promise<StatementResult>

  /** Runs the body as a transaction, or as part of the transaction around the call. */
  transaction<T>(body: () => Promise<T>): Promise<T>

  /**
   * Runs a `DatabaseWork` by its name inside the open transaction. Returns null if the database is in the same thread,
   * where the caller runs the work itself.
   */
  perform(work: string, input: unknown): Promise<unknown> | null

  /** Reports tables as changed: immediately or, inside a transaction, with its commit. */
  notify(tables: readonly string[]): void

  /**
   * Runs work that may outlive the transaction around the call, such as a watched query: as part of that transaction if
   * it is still open, otherwise outside of it.
   */
  outlive<T>(work: () => T): T
}
