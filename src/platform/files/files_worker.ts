import { serveJobs } from '@/platform/workers/serve_jobs'
import { appendFileJob, deleteFileJob, renameFileJob, writeFileAtJob, writeFileJob } from './file_jobs'
import { deleteAbandonedDrafts } from './worker_private_files'

// What cannot be deleted now is tried again by the next worker.
deleteAbandonedDrafts().catch(() => {})
serveJobs([writeFileJob, writeFileAtJob, appendFileJob, renameFileJob, deleteFileJob])
