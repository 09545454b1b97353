import { Subject } from 'rxjs'
import { AsyncVariable } from '@/platform/async_context/async_variable'
import { ChangeSet } from './change_set'
import type { Changes, Connection, StatementResult } from './connection'
import { DatabaseError } from './database_error'
import type { StatementRunner } from './statement_runner'

/** Seconds for which a transaction may keep others waiting without a statement of its own. */
const patience = 10

/**
 * Whose turn it is on the one connection: what belongs to the open transaction runs at once, all else waits in
 * its order until that has ended.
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
   * The transaction around this call. Timers and services that were started inside keep its context for ever:
   * for them a stored transaction is over. A failed one stays, so that its stragglers write nothing.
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
      // A failure to undo it means that the connection is lost; the first error says more.
      if (this.open === transaction) await this.end(transaction, 'ROLLBACK').catch(() => {})
      throw error
    }
  }

  private end(transaction: Transaction, outcome: 'COMMIT' | 'ROLLBACK'): Promise<void> {
    const ended = transaction.end(outcome)
    this.open = undefined
    // The others follow at once: the connection works in order, and never leaves a transaction open.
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

  /** Counts its own ticks rather than the time: a page that the phone has frozen must not find itself late. */
  private checkProgress(): void {
    if (!this.open || this.open.countQuietTick() < patience) return
    const error = new DatabaseError(
      'stalled',
      `A transaction kept others waiting for ${patience} s without a statement of its own, and was undone. ` +
        'Either it waits for something slow, or for a statement that has lost its context and waits behind it.',
    )
    // One of those that wait may belong inside; stored by itself it would be half of a change.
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
