import type { JobWorker } from '@/platform/workers/job_worker'
import { newDraft } from './drafts'
import { appendFileJob, deleteFileJob, renameFileJob, writeFileAtJob, writeFileJob } from './file_jobs'
import { OriginPrivateFiles } from './origin_private_files'
import type { PrivatePath } from './private_files'

const stepLength = 8 * 1024 * 1024

/**
 * The private files for the page. The page reads them itself, and sends its changes to a worker, which makes them one
 * after another.
 */
export class PagePrivateFiles extends OriginPrivateFiles {
  /** The worker has to serve the `fileJobs`. */
  constructor(private readonly worker: JobWorker) {
    super()
  }

  async write(path: PrivatePath, content: Uint8Array | Blob): Promise<void> {
    if (content instanceof Uint8Array) {
      const bytes = content.slice()
      return this.worker.run(writeFileJob, { path, content: bytes }, { transfer: [bytes.buffer] })
    }
    if (content.size <= stepLength) return this.worker.run(writeFileJob, { path, content })
    // A large file is written in steps, so that the worker can do other jobs in between.
    const draft = newDraft()
    try {
      for (let offset = 0; offset < content.size; offset += stepLength) {
        const step = content.slice(offset, offset + stepLength)
        await this.worker.run(writeFileAtJob, { path: draft, offset, content: step })
      }
      await this.rename(draft, path)
    } catch (error) {
      await this.delete(draft)
      throw error
    }
  }

  writeAt(path: PrivatePath, offset: number, content: readonly Uint8Array[]): Promise<void> {
    const transfer = [...new Set(content.map(({ buffer }) => buffer))]
    return this.worker.run(writeFileAtJob, { path, offset, content }, { transfer })
  }

  append(path: PrivatePath, bytes: Uint8Array): Promise<void> {
    const content = bytes.slice()
    return this.worker.run(appendFileJob, { path, content }, { transfer: [content.buffer] })
  }

  rename(from: PrivatePath, to: PrivatePath): Promise<void> {
    return this.worker.run(renameFileJob, { from, to })
  }

  delete(path: PrivatePath): Promise<void> {
    return this.worker.run(deleteFileJob, path)
  }
}
