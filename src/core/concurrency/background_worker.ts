import { JobWorker } from '@/platform/workers/job_worker'

/** The application's one worker for heavy jobs, such as opening many messages or encrypting a file. */
export class BackgroundWorker extends JobWorker {}
