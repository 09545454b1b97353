import { afterEach, expect, it, vi } from 'vitest'
import { ApplicationFiles } from './application_files'

afterEach(async () => {
  vi.unstubAllGlobals()
  for (const name of await caches.keys()) await caches.delete(name)
})

it.each([
  { vary: 'Accept-Encoding', does: 'finds the files itself', routes: 2 },
  { vary: 'Accept-Encoding, Origin', does: 'would overlook them, and asks the service worker', routes: 0 },
])('the browser $does where the host says "Vary: $vary"', async ({ vary, routes }) => {
  vi.stubGlobal('fetch', async () => new Response('', { headers: { vary } }))
  const files = new ApplicationFiles(location.origin, '1', { '/': '', '/assets/page-1.js': '' }, [])
  expect(await files.store()).toHaveLength(routes)
})

it('keeps what its version shares with the one before, and nothing else of that', async () => {
  const load = vi.fn(async () => new Response(''))
  vi.stubGlobal('fetch', load)
  const before = { '/': 'a', '/icon.svg': 'a', '/assets/shared-1.js': 'a', '/assets/page-1.js': 'a' }
  await new ApplicationFiles(location.origin, '1', before, []).store()
  load.mockClear()
  const files = new ApplicationFiles(location.origin, '2', { '/': 'b', '/assets/shared-1.js': 'a' }, [])
  await files.store()
  expect(load).toHaveBeenCalledTimes(1)
  await files.removeOthers()
  const kept = await Promise.all((await caches.keys()).map(async (name) => (await caches.open(name)).keys()))
  expect(kept.flat().map(({ url }) => new URL(url).pathname)).toEqual(['/assets/shared-1.js', '/'])
})
