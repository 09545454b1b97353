import { afterEach, describe, expect, it, vi } from 'vitest'
import { AsyncVariable } from '@/platform/async_context/async_variable'
import { BackgroundWorkerException } from './background_worker_exception'
import { inlineWorker } from './inline_worker'
import { JobWorker, type WorkerPort } from './job_worker'
import {
  appendJob,
  dieJob,
  fillJob,
  functionJob,
  RefusedError,
  refuseJob,
  sampleJobs,
} from './test/sample_jobs'

const inBrowser = 'document' in globalThis
const started: WorkerPort[] = []

function start(): WorkerPort {
  const worker = inBrowser
    ? new Worker(new URL('./test/sample_worker.ts', import.meta.url), { type: 'module' })
    : inlineWorker(sampleJobs)
  started.push(worker)
  return worker
}

afterEach(() => {
  vi.useRealTimers()
  for (const worker of started.splice(0)) worker.terminate()
})

describe('JobWorker', () => {
  it('starts one worker, and runs all jobs one after another', async () => {
    const worker = new JobWorker(start)
    const slow = worker.run(appendJob, { text: 'a', ms: 30 })
    const quick = worker.run(appendJob, { text: 'b', ms: 0 })
    expect(await quick).toBe('ab')
    expect(await slow).toBe('a')
    expect(started).toHaveLength(1)
  })

  it('throws errors with their original class, and continues with the next job', async () => {
    const worker = new JobWorker(start)
    const refused = await worker.run(refuseJob, 7).catch((error: unknown) => error)
    expect(refused).toBeInstanceOf(RefusedError)
    expect(refused).toMatchObject({ name: 'RefusedError', code: 7, message: 'refused 7' })
    await expect(worker.run(functionJob, null)).rejects.toThrow(
      new BackgroundWorkerException('job result or error was not sendable: result'),
    )
    expect(await worker.run(fillJob, 1)).toEqual(new Uint8Array([7]))
  })

  it('reports progress in the context of the caller', async () => {
    const account = new AsyncVariable<string>('account')
    const worker = new JobWorker(start)
    const seen: unknown[] = []
    await account.run('a', async () => {
      await worker.run(fillJob, 1, { onProgress: (progress) => seen.push(progress, account.get()) })
      seen.push(account.get())
    })
    expect(seen).toEqual([0.5, 'a', 'a'])
  })

  it('ends the worker after 30 idle seconds and starts another for the next job', async () => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    const worker = new JobWorker(start)
    await worker.run(fillJob, 1)
    vi.advanceTimersByTime(29_000)
    await worker.run(fillJob, 1)
    vi.advanceTimersByTime(29_000)
    await worker.run(fillJob, 1)
    expect(started).toHaveLength(1)
    vi.advanceTimersByTime(30_000)
    await worker.run(fillJob, 1)
    expect(started).toHaveLength(2)
  })

  it.runIf(inBrowser)('fails the pending jobs if the worker crashes, and starts another one', async () => {
    const worker = new JobWorker(start)
    const pending = [worker.run(dieJob, null), worker.run(fillJob, 1)]
    for (const result of await Promise.allSettled(pending)) {
      expect(result).toMatchObject({ reason: expect.any(BackgroundWorkerException) })
      expect(result).toMatchObject({ reason: { message: expect.stringMatching(/failed: .*out of order/) } })
    }
    expect(await worker.run(fillJob, 1)).toHaveLength(1)
  })

  it.runIf(inBrowser)('fails a job whose worker cannot be loaded', async () => {
    const worker = new JobWorker(() => new Worker('/nowhere.js', { type: 'module' }))
    await expect(worker.run(fillJob, 1)).rejects.toThrow(BackgroundWorkerException)
  })
})
