import { serveJobs } from '@/platform/workers/serve_jobs'
import { argon2idJob } from './argon2id_job'

serveJobs([argon2idJob])
