import '@/platform/database/engine_code'
import { serveDatabase } from '@/platform/database/serve_database'
import { databaseFileName } from './database_file_name'

serveDatabase(async () => (await import('./worker_stores')).workerStores)

// Opens the file early, because the page sends its first statement only when the whole application has loaded. If that
// fails, the first statement tries again.
import('@/platform/database/open_file')
  .then(({ openExistingFile }) => openExistingFile(databaseFileName))
  .catch(() => {})
