import { DatabaseError } from './database_error'
import type { DatabaseWork } from './database_work'
import type { SqliteEngine } from './sqlite_engine'
import type { StatementRunner } from './statement_runner'
import type { AnswerMessage, DatabaseFile, StatementMessage, WorkMessage } from './worker_connection'
import { WorkerStatements } from './worker_statements'

type PageMessage = DatabaseFile | StatementMessage | WorkMessage

/** How many milliseconds after a statement SQLite's log is emptied: late enough not to delay a start or a tap. */
const logIsEmptiedAfter = 2000

export interface WorkerStores<Store> {
  /** Returns the database object for the stores, which runs its statements through `statements`. */
  open(statements: StatementRunner): Store
  readonly work: readonly DatabaseWork<Store, never, unknown>[]
}

/**
 * The worker's side of the database: holds the file and its only connection, and runs the statements and the named
 * `DatabaseWork`s that the page sends. The code of the stores is loaded with the first `DatabaseWork`, so that it does
 * not delay the start.
 */
export function serveDatabase<Store>(loadStores: () => Promise<WorkerStores<Store>>): void {
  let file: DatabaseFile | undefined
  let engine: Promise<SqliteEngine> | undefined
  let willEmptyLog = false

  addEventListener('message', ({ data }: MessageEvent<PageMessage>) => {
    if ('fileName' in data) file = data
    else answer(data).then((message) => postMessage(message))
  })

  async function run(message: StatementMessage | WorkMessage, opened: SqliteEngine) {
    if ('sql' in message) return opened.execute(message.sql, message.values, message.transaction)
    const statements = new WorkerStatements(opened, message.transaction)
    const output = await perform(message, statements)
    statements.refuseIfFailed()
    return { output, ...statements.changes.toChanges() }
  }

  async function perform({ work: name, input }: WorkMessage, statements: StatementRunner) {
    const stores = await loadStores()
    const work = stores.work.find((known) => known.name === name)
    if (!work) throw new DatabaseError('failed', `The database's worker does not know "${name}".`)
    // The compiler has checked the type of the input where the page calls `Database.perform`.
    return work.run(stores.open(statements), input as never)
  }

  async function openWith({ fileName, schema }: DatabaseFile) {
    const { openFile } = await import('./open_file')
    const opened = await openFile(fileName)
    opened.applySchema(schema)
    return opened
  }

  function emptyLogSoon(opened: SqliteEngine) {
    if (willEmptyLog) return
    willEmptyLog = true
    setTimeout(() => {
      willEmptyLog = false
      try {
        opened.emptyLog()
      } catch {
        // This fails on a full disk, for example. The next statement schedules another attempt.
      }
    }, logIsEmptiedAfter)
  }

  async function answer(message: StatementMessage | WorkMessage): Promise<AnswerMessage> {
    const { id } = message
    try {
      if (!file) throw new DatabaseError('failed', 'The worker was not told its file.')
      engine ??= openWith(file)
      const opened = await engine
      const result = await run(message, opened)
      if (opened.hasLog) emptyLogSoon(opened)
      return { id, result }
    } catch (error) {
      const reason = error instanceof DatabaseError ? error.reason : 'failed'
      return { id, fault: { reason, message: error instanceof Error ? error.message : String(error) } }
    }
  }
}
