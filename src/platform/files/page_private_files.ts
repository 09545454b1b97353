import { JobWorker } from '@/platform/workers/job_worker'
import { appendFileJob, deleteFileJob, renameFileJob, writeFileAtJob, writeFileJob } from './file_jobs'
import { OriginPrivateFiles } from './origin_private_files'
import type { PrivatePath } from './private_files'

/** The private files for the page: it reads by itself, and one worker makes all changes in their order. */
export class PagePrivateFiles extends OriginPrivateFiles {
  private readonly worker = new JobWorker(
    () => new Worker(new URL('./files_worker.ts', import.meta.url), { type: 'module', name: 'files' }),
  )

  write(path: PrivatePath, content: Uint8Array | Blob): Promise<void> {
    if (content instanceof Blob) return this.worker.run(writeFileJob, { path, content })
    const bytes = content.slice()
    return this.worker.run(writeFileJob, { path, content: bytes }, { transfer: [bytes.buffer] })
  }

  writeAt(path: PrivatePath, offset: number, bytes: Uint8Array): Promise<void> {
    // A plain copy would take the whole buffer along that these bytes may be a small part of.
    const content = bytes.slice()
    return this.worker.run(writeFileAtJob, { path, offset, content }, { transfer: [content.buffer] })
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
