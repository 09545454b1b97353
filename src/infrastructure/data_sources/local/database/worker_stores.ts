import type { WorkerStores } from '@/platform/database/serve_database'
import { AppDatabase } from './app_database'

/** What the database's worker can be asked for by name. */
export const workerStores: WorkerStores<AppDatabase> = {
  open: (statements) => new AppDatabase(statements),
  work: [],
}
