/*
 * Checks how encrypted files get an address, with and without a reachable service worker, and how
 * long that address lasts. Releasing a file can leave it open for the next use, while discarding
 * ends its address at once.
 */
import { expect, it } from 'vitest'
import { FileUrls } from '@/platform/files/file_urls'
import { MemoryPrivateFiles } from '@/platform/files/memory_private_files'
import { MediaServer } from '@/platform/served_media/media_server'
import { inlineWorker } from '@/platform/workers/inline_worker'
import { JobWorker } from '@/platform/workers/job_worker'
import { MediaEncryptionServiceImpl } from './media_encryption_service_impl'
import { MediaFileOpener } from './media_file_opener'
import { mediaJobs } from './media_jobs'

/**
 * 16 files of this size take 24,000,000 bytes and fit into 24 MiB (25,165,824), but 17 would take
 * 25,500,000. Changing the size changes the number expected below.
 */
const content = new Uint8Array(1_500_000).fill(7)

async function sealedFiles({ isReachable }: { isReachable: boolean }) {
  const files = new MemoryPrivateFiles()
  const jobs = mediaJobs(files)
  const worker = new JobWorker(() => inlineWorker(Object.values(jobs)))
  const encryption = new MediaEncryptionServiceImpl(worker, jobs, files)
  const server = new MediaServer(async () => isReachable)
  const key = encryption.generateFileKey()
  const names = Array.from({ length: 20 }, (_, index) => `video${index}`)
  for (const name of names) {
    await files.write(name, content)
    await encryption.encrypt(name, key)
    await encryption.replace(name)
  }
  return { key, names, server, urls: new FileUrls(new MediaFileOpener(files, encryption, server)) }
}

it('without a service worker, decrypts files into memory and keeps only a few of them there', async () => {
  const { key, names, urls } = await sealedFiles({ isReachable: false })
  const [first = ''] = names
  // Both calls start before either has finished, and still have to share one address.
  const addresses = await Promise.all([urls.hold(first, key), urls.hold(first, key)])
  expect(new Set(addresses).size).toBe(1)
  expect(Buffer.compare(await (await fetch(addresses[0])).bytes(), content)).toBe(0)
  for (const name of names) await urls.hold(name, key)
  // The first file was held three times and is released once, so it stays in use. Of the other 19,
  // the last 16 remain, and `video1` to `video3` are closed.
  for (const name of names) urls.release(name, key)
  // The first file is still in use. Of the others, as many stay open as fit into 24 MiB.
  expect(names.filter((name) => urls.get(name, key) !== null)).toEqual([first, ...names.slice(-16)])
  // Discarding ends the address although two holds are left.
  urls.discard(first)
  await expect(fetch(addresses[0])).rejects.toThrow()
})

it('with a service worker, has files read piece by piece', async () => {
  const { key, server, urls } = await sealedFiles({ isReachable: true })
  const path = await urls.hold('video0', key)
  // Asks the server directly, as no service worker runs in this test. A range is answered with
  // part of the content, hence 206.
  expect(await server.answer({ path, method: 'GET', range: 'bytes=9-' })).toMatchObject({ status: 206 })
  urls.release('video0', key)
  // The same path comes back, so the release did not close the file.
  expect(await urls.hold('video0', key)).toBe(path)
  urls.discard('video0')
  expect(await server.answer({ path, method: 'GET', range: null })).toMatchObject({ status: 404 })
})
