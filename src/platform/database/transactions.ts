import { Subject } from 'rxjs'
import { AsyncVariable } from '@/platform/async_context/async_variable'
import { ChangeSet } from './change_set'
import type { Changes, Connection, StatementResult } from './connection'
import { DatabaseError } from './database_error'
import type { StatementRunner } from './statement_runner'

/** How many seconds a transaction may keep other statements waiting without running one itself. */
const patience = 10

/**
 * The queue in front of the only connection: statements of the open transaction run at once, all others wait in their
 * order until it has ended.
 */
export class Transactions implements StatementRunner {
  readonly commits = new Subject<ChangeSet>()

  private readonly context = new AsyncVariable<Transaction | undefined>('transaction')
  private open: Transaction | undefined
  private waiting: { start: () => void; fail: (error: unknown) => void }[] = []
  private count = 0
  private watchdog: ReturnType<typeof setInterval> | undefined

  constructor(private readonly connection: Connection) {}

  async execute(sql: string, values: readonly unknown[]): Promise<StatementResult> {
    const transaction = this.current
    if (transaction) return transaction.execute(sql, values)
    const result = await this.inTurn(() => this.connection.execute(sql, values))
    if (result.changedTables.length > 0) this.commits.next(new ChangeSet(result))
    return result
  }

  async transaction<T>(body: () => Promise<T>): Promise<T> {
    const outer = this.current
    if (!outer) return this.inTurn(() => this.carryOut(body))
    outer.refuseIfFailed()
    try {
      return await body()
    } catch (error) {
      outer.fail(error)
      throw error
    }
  }

  perform(work: string, input: unknown): Promise<unknown> | null {
    const transaction = this.current
    if (!transaction) throw new Error('Work runs inside a transaction.')
    return this.connection.perform ? transaction.perform(work, input) : null
  }

  notify(tables: readonly string[]): void {
    const transaction = this.current
    if (transaction) transaction.changes.add({ changedTables: tables })
    else this.commits.next(new ChangeSet({ changedTables: tables }))
  }

  outlive<T>(work: () => T): T {
    const transaction = this.context.get()
    return !transaction || transaction.isOpen ? work() : this.context.run(undefined, work)
  }

  /**
   * The transaction inside which this call was made; undefined if there is none. Timers and services that were started
   * inside a transaction keep its context forever. So a stored transaction does not count any more, but a failed one
   * does: the work that is left over from it must not write anything.
   */
  private get current(): Transaction | undefined {
    const transaction = this.context.get()
    return transaction?.isStored ? undefined : transaction
  }

  private async carryOut<T>(body: () => Promise<T>): Promise<T> {
    this.count++
    const transaction = new Transaction(this.connection, this.count)
    this.open = transaction
    try {
      const work = this.context.run(transaction, async () => body())
      const result = await Promise.race([work, transaction.failure])
      await this.end(transaction, 'COMMIT')
      this.commits.next(transaction.changes)
      return result
    } catch (error) {
      transaction.fail(error)
      // The rollback can fail as well, for example if SQLite has undone the transaction already. The first error says
      // more about the cause.
      if (this.open === transaction) await this.end(transaction, 'ROLLBACK').catch(() => {})
      throw error
    }
  }

  private end(transaction: Transaction, outcome: 'COMMIT' | 'ROLLBACK'): Promise<void> {
    const ended = transaction.end(outcome)
    this.open = undefined
    // Sends the next statements at once: the connection keeps the order, and rolls back if the commit fails.
    while (!this.open && this.waiting.length > 0) this.waiting.shift()?.start()
    if (this.waiting.length === 0) {
      clearInterval(this.watchdog)
      this.watchdog = undefined
    }
    return ended
  }

  private inTurn<T>(start: () => Promise<T>): Promise<T> {
    if (!this.open) return start()
    this.watchdog ??= setInterval(() => this.checkProgress(), 1000)
    return new Promise((resolve, fail) => {
      this.waiting.push({ start: AsyncVariable.wrap(() => resolve(start())), fail })
    })
  }

  /**
   * Ends a transaction that has stalled. Counts timer ticks, not time: otherwise a page that the phone had frozen would
   * seem to have waited too long.
   */
  private checkProgress(): void {
    if (!this.open || this.open.countQuietTick() < patience) return
    const error = new DatabaseError(
      'stalled',
      `A transaction kept others waiting for ${patience} s without a statement of its own, and was undone. ` +
        'Either it waits for something slow, or for a statement that has lost its context and waits behind it.',
    )
    // The waiting statements fail as well: one of them may be a part of this transaction that has lost its context.
    // Stored alone, it would be half of a change.
    const waiting = this.waiting
    this.waiting = []
    this.open.fail(error)
    for (const { fail } of waiting) fail(error)
  }
}

class Transaction {
  readonly changes = new ChangeSet()
  /** Rejects as soon as the transaction cannot be stored any more. */
  readonly failure: Promise<never>
  private reject: (error: unknown) => void = () => {}
  private state: 'open' | 'stored' | 'failed' = 'open'
  private error: unknown
  private running = 0
  private quietTicks = 0

  constructor(
    private readonly connection: Connection,
    private readonly id: number,
  ) {
    this.failure = new Promise((_, reject) => {
      this.reject = reject
    })
  }

  get isOpen(): boolean {
    return this.state === 'open'
  }

  get isStored(): boolean {
    return this.state === 'stored'
  }

  execute(sql: string, values: readonly unknown[]): Promise<StatementResult> {
    return this.watch(() => this.connection.execute(sql, values, this.id))
  }

  async perform(work: string, input: unknown): Promise<unknown> {
    const result = await this.watch(async () => this.connection.perform?.(work, input, this.id))
    return result?.output
  }

  private async watch<T extends Changes | undefined>(send: () => Promise<T>): Promise<T> {
    this.refuseIfFailed()
    this.running++
    try {
      const result = await send()
      if (result) this.changes.add(result)
      return result
    } finally {
      this.running--
      this.quietTicks = 0
    }
  }

  fail(error: unknown): void {
    if (this.state === 'failed') return
    this.state = 'failed'
    this.error = error
    this.reject(error)
  }

  refuseIfFailed(): void {
    if (this.state === 'failed') throw this.error
  }

  async end(outcome: 'COMMIT' | 'ROLLBACK'): Promise<void> {
    if (outcome === 'COMMIT') this.state = 'stored'
    await this.connection.execute(outcome, [], this.id)
  }

  countQuietTick(): number {
    if (this.running === 0) this.quietTicks++
    return this.quietTicks
  }
}
