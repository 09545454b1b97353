import { expect, it } from 'vitest'
import { MemoryPrivateFiles } from '@/platform/files/memory_private_files'
import { MediaServer } from '@/platform/served_media/media_server'
import { inlineWorker } from '@/platform/workers/inline_worker'
import { JobWorker } from '@/platform/workers/job_worker'
import { MediaEncryptionServiceImpl } from './media_encryption_service_impl'
import { mediaJobs } from './media_jobs'
import { VideoPlaybackSourceResolverImpl } from './video_playback_source_resolver_impl'

it('gives a sealed video an address in memory where no service worker can help', async () => {
  const files = new MemoryPrivateFiles()
  const jobs = mediaJobs(files)
  const encryption = new MediaEncryptionServiceImpl(
    new JobWorker(() => inlineWorker(Object.values(jobs))),
    jobs,
    files,
  )
  let isReachable = false
  const server = new MediaServer(async () => isReachable)
  const resolver = new VideoPlaybackSourceResolverImpl(files, encryption, server)
  const content = new Uint8Array(1_500_000).fill(7)
  const key = encryption.generateFileKey()
  await files.write('video', content)
  await encryption.encrypt('video', key)
  await encryption.replace('video')

  const address = await resolver.resolve('video', key)
  expect(await resolver.resolve('video', key)).toBe(address)
  const answer = await fetch(address)
  expect(answer.headers.get('content-type')).toBe('video/mp4')
  expect(Buffer.compare(await answer.bytes(), content)).toBe(0)
  resolver.release('video')
  await expect.poll(() => fetch(address).catch(() => 'gone')).toBe('gone')

  isReachable = true
  const path = await resolver.resolve('video', key)
  expect(await server.answer({ path, method: 'GET', range: 'bytes=9-' })).toMatchObject({ status: 206 })
  resolver.release('video')
  await expect.poll(async () => (await server.answer({ path, method: 'GET', range: null })).status).toBe(404)
})
