import { defineJob, type JobContext } from '@/platform/workers/job'
import { openFolder } from '../origin_private_files'
import { PrivateFileError } from '../private_files'
import { WorkerPrivateFiles } from '../worker_private_files'

const files = new WorkerPrivateFiles()

export const readJob = defineJob(
  'read',
  ({ path, start, end }: { path: string; start?: number; end?: number }) => files.read(path, start, end),
  { PrivateFileError },
)

/** Keeps the file open for a moment, as a long reading would. */
export const holdJob = defineJob(
  'hold',
  async ({ folder, name }: { folder: string; name: string }, context: JobContext<'open'>) => {
    const handle = await (await openFolder([folder])).getFileHandle(name)
    const file = await handle.createSyncAccessHandle({ mode: 'read-only' })
    context.report('open')
    await new Promise((resolve) => setTimeout(resolve, 200))
    file.close()
  },
)
