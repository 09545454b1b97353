import { serveJobs } from '../serve_jobs'
import { sampleJobs } from './sample_jobs'

serveJobs(sampleJobs)
