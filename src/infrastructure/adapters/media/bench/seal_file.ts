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

/** Megabytes in a second: through the media worker and the disk, and with the bare cipher. */
export async function measure(): Promise<Record<'Sealing' | 'Opening', { media: number; bare: number }>> {
  const worker = new JobWorker(
    () => new Worker(new URL('../media_worker.ts', import.meta.url), { type: 'module' }),
  )
  const files = new PagePrivateFiles(worker)
  const media = new MediaEncryptionServiceImpl(worker, mediaJobs(new WorkerPrivateFiles()), files)
  const bareCipher = new Worker(new URL('./bare_cipher.ts', import.meta.url), { type: 'module' })
  await files.write('plain', new Blob(Array.from({ length: frames }, () => new Uint8Array(frame))))
  const key = media.generateFileKey()

  const layer: Times[] = []
  const bare: Times[] = []
  for (let run = 0; run < 10; run++) {
    const start = performance.now()
    await media.encrypt('plain', key)
    const sealed = performance.now()
    let opened = 0
    for await (const piece of media.decrypt('plain.sealed', key)) opened += piece.length
    if (opened !== frames * frame) throw new Error('The file did not open.')
    layer.push({ sealing: sealed - start, opening: performance.now() - sealed })
    bare.push(
      await new Promise((resolve) => {
        bareCipher.onmessage = ({ data }) => resolve(data)
        bareCipher.postMessage(null)
      }),
    )
  }
  const rate = (times: Times[], what: keyof Times) =>
    Math.round((frames * 1000) / Math.min(...times.map((time) => time[what])))
  return {
    Sealing: { media: rate(layer, 'sealing'), bare: rate(bare, 'sealing') },
    Opening: { media: rate(layer, 'opening'), bare: rate(bare, 'opening') },
  }
}
