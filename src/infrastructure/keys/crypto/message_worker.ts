import { serveJobs } from '@/platform/workers/serve_jobs'
import { openEnvelopesJob } from './open_envelopes_job'

serveJobs([openEnvelopesJob])
