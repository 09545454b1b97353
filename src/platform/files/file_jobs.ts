import { defineJob } from '@/platform/workers/job'
import { PrivateFileError, type PrivatePath } from './private_files'
import { WorkerPrivateFiles } from './worker_private_files'

const files = new WorkerPrivateFiles()
const errors = { PrivateFileError }

interface Change<Content> {
  readonly path: PrivatePath
  readonly content: Content
}

export const writeFileJob = defineJob(
  'writeFile',
  ({ path, content }: Change<Uint8Array | Blob>) => files.write(path, content),
  errors,
)

export const writeFileAtJob = defineJob(
  'writeFileAt',
  async ({ path, offset, content }: Change<Blob | readonly Uint8Array[]> & { offset: number }) => {
    const pieces = content instanceof Blob ? [new Uint8Array(await content.arrayBuffer())] : content
    return files.writeAt(path, offset, pieces)
  },
  errors,
)

export const appendFileJob = defineJob(
  'appendFile',
  ({ path, content }: Change<Uint8Array>) => files.append(path, content),
  errors,
)

export const renameFileJob = defineJob(
  'renameFile',
  ({ from, to }: { from: PrivatePath; to: PrivatePath }) => files.rename(from, to),
  errors,
)

export const deleteFileJob = defineJob('deleteFile', (path: PrivatePath) => files.delete(path), errors)

export const fileJobs = [writeFileJob, writeFileAtJob, appendFileJob, renameFileJob, deleteFileJob]
