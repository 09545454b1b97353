import { MemoryConnection } from '@/platform/database/memory_connection'
import { Transactions } from '@/platform/database/transactions'
import { AppDatabase, appSchema } from './app_database'

/** A new, empty database for a test: the same engine and schema, without a file. */
export function openMemoryAppDatabase(): AppDatabase {
  return new AppDatabase(new Transactions(new MemoryConnection(appSchema)))
}
