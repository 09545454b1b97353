import { expect, it } from 'vitest'
import { JobWorker } from '@/platform/workers/job_worker'
import { PagePrivateFiles } from './page_private_files'
import { holdJob, readJob } from './test/reading_jobs'

const files = new PagePrivateFiles(
  new JobWorker(() => new Worker(new URL('./test/files_worker.ts', import.meta.url), { type: 'module' })),
)
const otherWorker = new JobWorker(
  () => new Worker(new URL('./test/reading_worker.ts', import.meta.url), { type: 'module' }),
)

it('reads files in a worker, with the same results as on the page', async () => {
  const path = `${crypto.randomUUID()}/file`
  await files.write(path, new Uint8Array([0, 1, 2, 3, 4]))
  const read = async (start?: number, end?: number) => [
    ...(await otherWorker.run(readJob, { path, start, end })),
  ]
  expect(await read()).toEqual([0, 1, 2, 3, 4])
  expect(await read(1, 3)).toEqual([1, 2])
  expect(await read(3, 100)).toEqual([3, 4])
  expect(await read(9)).toEqual([])
  await expect(otherWorker.run(readJob, { path: `${path}x` })).rejects.toMatchObject({ reason: 'not_found' })
})

it('waits for a file that another worker has open', async () => {
  const folder = crypto.randomUUID()
  const changes = [
    () => files.append(`${folder}/file`, new Uint8Array([2])),
    () => files.write(`${folder}/file`, new Uint8Array([3])),
    () => files.rename(`${folder}/file`, `${folder}/moved`),
    () => files.delete(`${folder}/file`),
  ]
  for (const change of changes) {
    await files.write(`${folder}/file`, new Uint8Array([1]))
    let held = Promise.resolve()
    await new Promise<void>((open) => {
      held = otherWorker.run(holdJob, { folder, name: 'file' }, { onProgress: () => open() })
    })
    await change()
    await held
  }
  expect(await files.list(folder)).toEqual(['moved'])
})

it('reports that the disk is full, and leaves the file unchanged', async () => {
  const path = `${crypto.randomUUID()}/download`
  await files.append(path, new Uint8Array([1, 2, 3]))
  const beyondAnyQuota = 2 ** 45
  await expect(files.writeAt(path, beyondAnyQuota, [new Uint8Array([4])])).rejects.toMatchObject({
    name: 'PrivateFileError',
    reason: 'no_space',
  })
  expect([...(await files.read(path))]).toEqual([1, 2, 3])
})
