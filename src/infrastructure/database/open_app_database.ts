import { Transactions } from '@/platform/database/transactions'
import { WorkerConnection } from '@/platform/database/worker_connection'
import { AppDatabase, appSchema } from './app_database'
import { databaseFileName } from './database_file_name'

let opened: AppDatabase | undefined

/**
 * Returns the same database every time. Its file is opened by the first statement, if the worker has not done so
 * before.
 */
export function openAppDatabase(worker: Worker, onUnreadable?: () => void): AppDatabase {
  opened ??= new AppDatabase(
    new Transactions(
      new WorkerConnection({ fileName: databaseFileName, schema: appSchema }, worker, onUnreadable),
    ),
  )
  return opened
}
