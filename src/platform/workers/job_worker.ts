import { AsyncVariable } from '@/platform/async_context/async_variable'
import { BackgroundWorkerException } from './background_worker_exception'
import type { ErrorClasses, Job, JobAnswer, JobPort, JobRequest } from './job'
import { restoreError } from './job_error'

export interface WorkerPort extends JobPort {
  addEventListener(type: 'message', listener: (event: MessageEvent) => void): void
  addEventListener(type: 'error' | 'messageerror', listener: (event: Event) => void): void
  terminate(): void
}

export interface RunOptions<Progress> {
  /** Buffers of the message that move to the worker instead of being copied. */
  transfer?: Transferable[]
  onProgress?: (progress: Progress) => void
}

/** A job that waits for its result. The types are unknown here, because answers only carry the id of their job. */
interface Pending {
  resolve(result: unknown): void
  reject(error: unknown): void
  onProgress?(progress: unknown): void
  readonly errors: ErrorClasses
}

const idleTime = 30_000

/** The page's side of a worker, which starts with its first job and ends after 30 seconds without one. */
export class JobWorker {
  private worker: WorkerPort | undefined
  private readonly pending = new Map<number, Pending>()
  private count = 0
  private idleTimer: ReturnType<typeof setTimeout> | undefined

  constructor(private readonly start: () => WorkerPort) {}

  /**
   * Runs a job and returns its result. Throws its error, or a `BackgroundWorkerException` if the worker ends first or
   * cannot send the answer.
   */
  async run<Message, Result, Progress>(
    job: Job<Message, Result, Progress>,
    message: Message,
    { transfer = [], onProgress }: RunOptions<Progress> = {},
  ): Promise<Result> {
    const worker = this.ensureStarted()
    const id = this.count++
    try {
      return await new Promise<Result>((resolve, reject) => {
        this.pending.set(id, {
          resolve,
          reject,
          onProgress: onProgress && AsyncVariable.wrap(onProgress),
          errors: job.errors,
        })
        worker.postMessage({ id, job: job.name, message } satisfies JobRequest, { transfer })
      })
    } finally {
      this.pending.delete(id)
      this.stopWhenIdle()
    }
  }

  /** Ends the worker at once. Its unfinished jobs fail with a `BackgroundWorkerException`. */
  end(): void {
    clearTimeout(this.idleTimer)
    this.stop('was ended')
  }

  private ensureStarted(): WorkerPort {
    clearTimeout(this.idleTimer)
    if (this.worker) return this.worker
    const worker = this.start()
    const fail = (event: Event) => {
      const reason = 'message' in event ? event.message : event.type
      if (this.worker === worker) this.stop(`worker isolate failed: ${reason}`)
    }
    worker.addEventListener('message', ({ data }: MessageEvent<JobAnswer>) => this.settle(data))
    worker.addEventListener('error', fail)
    worker.addEventListener('messageerror', fail)
    this.worker = worker
    return worker
  }

  private settle(answer: JobAnswer): void {
    const pending = this.pending.get(answer.id)
    if (!pending) return
    if (answer.kind === 'progress') pending.onProgress?.(answer.progress)
    else if (answer.kind === 'result') pending.resolve(answer.result)
    else pending.reject(restoreError(answer.error, answer.details, pending.errors))
  }

  private stopWhenIdle(): void {
    clearTimeout(this.idleTimer)
    if (this.worker && this.pending.size === 0) {
      this.idleTimer = setTimeout(() => this.stop('went idle'), idleTime)
    }
  }

  private stop(reason: string): void {
    this.worker?.terminate()
    this.worker = undefined
    for (const { reject } of this.pending.values()) reject(new BackgroundWorkerException(reason))
  }
}
