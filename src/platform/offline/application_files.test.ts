import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ApplicationFiles } from './application_files'

const paths = Array.from({ length: 20 }, (_, index) => `/assets/${index}.js`)
const digests = Object.fromEntries(paths.map((path) => [path, `digest of ${path}`]))

/** The content of the cache, which stays when the browser ends. */
let kept: Map<string, Response>
/** The requests that nobody has answered yet. */
let onTheWay: Map<string, (response: Response) => void>

beforeEach(() => {
  kept = new Map()
  const cache = {
    keys: async () => [...kept.keys()].map((url) => ({ url })),
    put: async (url: string, response: Response) => void kept.set(url, response),
  }
  vi.stubGlobal('caches', { open: async () => cache })
})

afterEach(() => vi.unstubAllGlobals())

/** Starts the browser, which stores the files of a version that are still missing. */
function visit(): Promise<void> {
  onTheWay = new Map()
  const requests = onTheWay
  vi.stubGlobal('fetch', (path: string) => new Promise((answer) => requests.set(path, answer)))
  return new ApplicationFiles('https://tavora.example', digests, []).store()
}

async function answer(path: string, status = 200) {
  onTheWay.get(path)?.(new Response('', { status }))
  onTheWay.delete(path)
  // By the next task, the next files have been requested.
  await new Promise((task) => setTimeout(task))
}

it('stores all files, even if each visit is only long enough for one of the last ones', async () => {
  void visit()
  await vi.waitFor(() => expect([...onTheWay.keys()]).toEqual(paths))
  for (const path of paths.slice(0, 15)) await answer(path)

  for (const path of paths.slice(15)) {
    void visit()
    await vi.waitFor(() => expect([...onTheWay.keys()]).toEqual([path]))
    await answer(path)
  }
  await visit()
  expect(kept.size).toBe(paths.length)
})

it('requests no further files once one has failed', async () => {
  kept.set('https://tavora.example/assets/of_the_version_before.js', new Response())
  const stored = visit()
  await vi.waitFor(() => expect(onTheWay.size).toBe(4))
  const failed = expect(stored).rejects.toThrow('/assets/0.js was answered with status 404')
  await answer('/assets/0.js', 404)
  for (const path of ['/assets/1.js', '/assets/2.js', '/assets/3.js']) await answer(path)
  await failed
  expect(onTheWay.size).toBe(0)
})
