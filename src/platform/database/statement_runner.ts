import type { Observable } from 'rxjs'
import type { ChangeSet } from './change_set'
import type { StatementResult } from './connection'

/** Runs each statement in its turn or in the transaction that it belongs to. */
export interface StatementRunner {
  /** What each commit has changed. */
  readonly commits: Observable<ChangeSet>

  execute(sql: string, values: readonly unknown[]): Promise<StatementResult>

  /** Runs the body as a transaction, or as a part of the one around the call. */
  transaction<T>(body: () => Promise<T>): Promise<T>

  /** Runs work by its name inside the open transaction; null where the caller can do so itself. */
  perform(work: string, input: unknown): Promise<unknown> | null

  /** Tells of changed tables: at once, or when the transaction around the call has been stored. */
  notify(tables: readonly string[]): void

  /** Work begun inside a transaction takes part in it while that is open, and is free of it afterwards. */
  outlive<T>(work: () => T): T
}
