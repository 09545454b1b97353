import type { Connection, Schema, StatementResult, WorkResult } from './connection'
import { DatabaseError, type DatabaseFault } from './database_error'
import { errorOf } from './early_worker'

/** The first message to the worker: the database file. The first statement opens it, unless it is open already. */
export interface DatabaseFile {
  readonly fileName: string
  readonly schema: Schema
}

export interface StatementMessage {
  readonly id: number
  readonly sql: string
  readonly values: readonly unknown[]
  readonly transaction?: number
}

export interface WorkMessage {
  readonly id: number
  readonly work: string
  readonly input: unknown
  readonly transaction: number
}

export type AnswerMessage =
  | { readonly id: number; readonly result: StatementResult | WorkResult }
  | { readonly id: number; readonly fault: { readonly reason: DatabaseFault; readonly message: string } }

/** A message that waits for its answer. The type of the result is unknown here, because answers only carry an id. */
interface Pending {
  resolve(result: unknown): void
  reject(error: unknown): void
}

/** A database file in the private file system, held by its worker. */
export class WorkerConnection implements Connection {
  private readonly pending = new Map<number, Pending>()
  private count = 0
  private lost: DatabaseError | undefined

  constructor(
    file: DatabaseFile,
    private readonly worker: Worker,
    /** Called when the file is damaged or has another schema version. The statement that found this out fails too. */
    private readonly onUnreadable: () => void = () => {},
  ) {
    worker.addEventListener('message', ({ data }: MessageEvent<AnswerMessage>) => this.settle(data))
    worker.addEventListener('error', ({ message }) => this.lose(message))
    const earlier = errorOf(worker)
    if (earlier === undefined) worker.postMessage(file)
    else this.lose(earlier)
  }

  execute(sql: string, values: readonly unknown[], transaction?: number): Promise<StatementResult> {
    return this.send((id): StatementMessage => ({ id, sql, values, transaction }))
  }

  perform(work: string, input: unknown, transaction: number): Promise<WorkResult> {
    return this.send((id): WorkMessage => ({ id, work, input, transaction }))
  }

  private send<Result>(message: (id: number) => StatementMessage | WorkMessage): Promise<Result> {
    return new Promise<Result>((resolve, reject) => {
      if (this.lost) throw this.lost
      const id = ++this.count
      this.worker.postMessage(message(id))
      this.pending.set(id, { resolve, reject })
    })
  }

  private settle(answer: AnswerMessage): void {
    const pending = this.pending.get(answer.id)
    this.pending.delete(answer.id)
    if ('result' in answer) pending?.resolve(answer.result)
    else {
      const { reason, message } = answer.fault
      pending?.reject(new DatabaseError(reason, message))
      if (reason === 'unreadable') this.onUnreadable()
    }
  }

  /** Fails all waiting and later messages, because a worker that could not be loaded, or has crashed, never answers. */
  private lose(message: string): void {
    this.lost = new DatabaseError('failed', `The database's worker has ended: ${message}`)
    for (const { reject } of this.pending.values()) reject(this.lost)
    this.pending.clear()
  }
}
