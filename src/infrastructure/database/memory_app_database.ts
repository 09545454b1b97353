import { MemoryConnection } from '@/platform/database/memory_connection'
import { Transactions } from '@/platform/database/transactions'
import { AppDatabase, appSchema } from './app_database'

/** Opens a new, empty database for a test, with the same engine and schema, but without a file. */
export function openMemoryAppDatabase(): AppDatabase {
  return new AppDatabase(new Transactions(new MemoryConnection(appSchema)))
}
