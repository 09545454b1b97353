import { rememberError } from '@/platform/database/early_worker'

/** A module of its own, so that the page can start the worker before it loads the application. */
export function startDatabaseWorker(): Worker {
  return rememberError(
    new Worker(new URL('./database_worker.ts', import.meta.url), { type: 'module', name: 'database' }),
  )
}
