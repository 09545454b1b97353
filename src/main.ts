import { startDatabaseWorker } from './platform/database/start_database_worker'

// The database's engine takes as long to load as the application itself: both begin at once.
const databaseWorker = startDatabaseWorker()
void import('./application').then(({ run }) => run(databaseWorker))
