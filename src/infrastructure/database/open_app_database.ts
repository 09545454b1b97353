import { Transactions } from '@/platform/database/transactions'
import { WorkerConnection } from '@/platform/database/worker_connection'
import { AppDatabase, appSchema } from './app_database'
import { databaseFileName } from './database_file_name'

let opened: AppDatabase | undefined

/** Always the same one. Its file is opened by the first statement. */
export function openAppDatabase(worker: Worker, onUnreadable?: () => void): AppDatabase {
  opened ??= new AppDatabase(
    new Transactions(
      new WorkerConnection({ fileName: databaseFileName, schema: appSchema }, worker, onUnreadable),
    ),
  )
  return opened
}
