import { serveJobs } from '@/platform/workers/serve_jobs'
import { fileJobs } from '../file_jobs'

serveJobs(fileJobs)
