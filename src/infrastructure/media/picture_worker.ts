import { serveJobs } from '@/platform/workers/serve_jobs'
import { convertPictureJob, hashPictureJob, measurePictureJob, processPictureJob } from './picture_jobs'

serveJobs([convertPictureJob, processPictureJob, measurePictureJob, hashPictureJob])
