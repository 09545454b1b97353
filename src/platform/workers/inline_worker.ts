import type { Job } from './job'
import type { WorkerPort } from './job_worker'
import { serveJobs } from './serve_jobs'

/** A worker without a thread, for tests: messages are copied as on the way to a real one. */
export function inlineWorker(jobs: readonly Job<unknown, unknown, unknown>[]): WorkerPort {
  const { port1, port2 } = new MessageChannel()
  serveJobs(jobs, port2)
  port1.start()
  port2.start()
  return Object.assign(port1, { terminate: () => port1.close() })
}
