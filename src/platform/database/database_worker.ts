/** Holds the database's file and its one connection; the page sends statements and gets rows. */
import { DatabaseError } from './database_error'
import { openFile } from './open_file'
import type { SqliteEngine } from './sqlite_engine'
import type { AnswerMessage, DatabaseFile, StatementMessage } from './worker_connection'

let file: DatabaseFile | undefined
let engine: Promise<SqliteEngine> | undefined

addEventListener('message', ({ data }: MessageEvent<DatabaseFile | StatementMessage>) => {
  if ('fileName' in data) file = data
  else answer(data).then((message) => postMessage(message))
})

async function answer({ id, sql, values, transaction }: StatementMessage): Promise<AnswerMessage> {
  try {
    if (!file) throw new DatabaseError('failed', 'The worker was not told its file.')
    engine ??= openFile(file)
    return { id, result: (await engine).execute(sql, values, transaction) }
  } catch (error) {
    const reason = error instanceof DatabaseError ? error.reason : 'failed'
    return { id, fault: { reason, message: error instanceof Error ? error.message : String(error) } }
  }
}
