import { deleteAbandonedDrafts } from '@/platform/files/drafts'
import { fileJobs } from '@/platform/files/file_jobs'
import { WorkerPrivateFiles } from '@/platform/files/worker_private_files'
import { serveJobs } from '@/platform/workers/serve_jobs'
import { mediaJobs } from './media_jobs'

const files = new WorkerPrivateFiles()
// The next worker tries again to delete what could not be deleted now.
deleteAbandonedDrafts(files).catch(() => {})
serveJobs([...fileJobs, ...Object.values(mediaJobs(files))])
