import '@/platform/database/engine_code'
import { serveDatabase } from '@/platform/database/serve_database'
import { databaseFileName } from './database_file_name'

serveDatabase(async () => (await import('./worker_stores')).workerStores)

// The page asks for it only once it has read the whole application. Should it fail, the first statement says so.
import('@/platform/database/open_file')
  .then(({ openExistingFile }) => openExistingFile(databaseFileName))
  .catch(() => {})
