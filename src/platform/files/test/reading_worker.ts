import { serveJobs } from '@/platform/workers/serve_jobs'
import { holdJob, readJob } from './reading_jobs'

serveJobs([readJob, holdJob])
