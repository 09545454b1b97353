import { serveJobs } from '@/platform/workers/serve_jobs'
import { convertVideoJob } from './convert_video_job'

serveJobs([convertVideoJob])
