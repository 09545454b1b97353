import '@/platform/async_context/install'
import { PagePrivateFiles } from '@/platform/files/page_private_files'
import { WorkerPrivateFiles } from '@/platform/files/worker_private_files'
import { JobWorker } from '@/platform/workers/job_worker'
import { MediaEncryptionServiceImpl } from '../media_encryption_service_impl'
import { mediaJobs } from '../media_jobs'
import { frame, frames } from './file_size'

interface Times {
  sealing: number
  opening: number
}

/** Returns the speed of the media worker, including the disk, in relation to the bare cipher: 1 means just as fast. */
export async function measure(): Promise<Times> {
  const worker = new JobWorker(
    () => new Worker(new URL('../media_worker.ts', import.meta.url), { type: 'module' }),
  )
  const files = new PagePrivateFiles(worker)
  const media = new MediaEncryptionServiceImpl(worker, mediaJobs(new WorkerPrivateFiles()), files)
  const bareCipher = new Worker(new URL('./bare_cipher.ts', import.meta.url), { type: 'module' })
  await files.write('plain', new Blob(Array.from({ length: frames }, () => new Uint8Array(frame))))
  const key = media.generateFileKey()

  const ratios: Times[] = []
  for (let run = 0; run < 9; run++) {
    const start = performance.now()
    await media.encrypt('plain', key)
    const sealed = performance.now()
    let opened = 0
    for await (const piece of media.decrypt('plain.sealed', key)) opened += piece.length
    if (opened !== frames * frame) throw new Error('The file did not open.')
    const end = performance.now()
    const bare = await new Promise<Times>((resolve) => {
      bareCipher.onmessage = ({ data }) => resolve(data)
      bareCipher.postMessage(null)
    })
    ratios.push({ sealing: bare.sealing / (sealed - start), opening: bare.opening / (end - sealed) })
  }
  return {
    sealing: median(ratios.map(({ sealing }) => sealing)),
    opening: median(ratios.map(({ opening }) => opening)),
  }
}

/** The median, because other work of the computer can slow down one side of a ratio more than the other. */
function median(values: number[]): number {
  return values.sort((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN
}
