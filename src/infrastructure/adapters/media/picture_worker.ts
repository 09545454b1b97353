import { serveJobs } from '@/platform/workers/serve_jobs'
import { hashPictureJob, measurePictureJob, processPictureJob } from './picture_jobs'

serveJobs([processPictureJob, measurePictureJob, hashPictureJob])
