import { serveDatabase } from '@/platform/database/serve_database'

serveDatabase(async () => (await import('./worker_stores')).workerStores)
