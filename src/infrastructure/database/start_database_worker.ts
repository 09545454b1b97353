import type { FileWanted } from '@/platform/database/worker_connection'

export const databaseFileName = 'tavora.sqlite'

/** Stands alone, so that the page can start the worker before it has loaded anything else. */
export function startDatabaseWorker(): Worker {
  return new Worker(new URL('./database_worker.ts', import.meta.url), { type: 'module', name: 'database' })
}

/** Lets the worker open the file while the application is being read. */
export function openDatabaseEarly(worker: Worker): void {
  worker.postMessage({ wanted: databaseFileName } satisfies FileWanted)
}
