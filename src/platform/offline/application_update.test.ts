import { afterEach, expect, it, vi } from 'vitest'
import { ApplicationUpdate } from './application_update'

afterEach(() => vi.unstubAllGlobals())

it.each<[string, { waiting?: object; installing?: object }]>([
  ['waits', { waiting: {} }],
  ['is stored, though its registration does not know it yet', { installing: { state: 'installed' } }],
])('finds a version that %s before any event has told of it', async (_, found) => {
  const registration = Object.assign(new EventTarget(), {
    waiting: null,
    installing: null,
    update: async () => Object.assign(registration, found),
  })
  const serviceWorker = { controller: {}, register: async () => registration }
  vi.stubGlobal('navigator', { serviceWorker: Object.assign(new EventTarget(), serviceWorker) })
  const update = new ApplicationUpdate()
  await update.start(Promise.resolve())
  expect(await update.find()).toBe(true)
})
