import { BackgroundWorkerException } from './background_worker_exception'
import type { ErrorClasses, Job, JobAnswer, JobPort, JobRequest } from './job'
import { describeError } from './job_error'

/** The worker's side: runs the jobs that it is asked for, one at a time, in order. */
export function serveJobs(jobs: readonly Job<unknown, unknown, unknown>[], port: JobPort = globalThis): void {
  const byName = new Map(jobs.map((job) => [job.name, job]))
  let tail = Promise.resolve()
  port.addEventListener('message', ({ data }: MessageEvent<JobRequest>) => {
    tail = tail.then(() => serve(data, byName.get(data.job), port))
  })
}

async function serve(
  { id, job: name, message }: JobRequest,
  job: Job<unknown, unknown, unknown> | undefined,
  port: JobPort,
): Promise<void> {
  const transfer: Transferable[] = []
  let answer: JobAnswer
  try {
    if (!job) throw new Error(`The worker has no job "${name}".`)
    const result = await job.run(message, {
      report: (progress) => port.postMessage({ id, kind: 'progress', progress } satisfies JobAnswer),
      transfer: (...buffers) => transfer.push(...buffers),
    })
    answer = { id, kind: 'result', result }
  } catch (error) {
    answer = failure(id, error, job?.errors)
  }
  try {
    port.postMessage(answer, { transfer: answer.kind === 'result' ? transfer : [] })
  } catch {
    const text = answer.kind === 'error' ? String(answer.error) : 'result'
    port.postMessage(
      failure(id, new BackgroundWorkerException(`job result or error was not sendable: ${text}`)),
    )
  }
}

function failure(id: number, error: unknown, classes: ErrorClasses = {}): JobAnswer {
  return { id, kind: 'error', error, details: describeError(error, classes) }
}
