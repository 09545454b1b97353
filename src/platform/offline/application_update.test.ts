import { afterEach, expect, it, vi } from 'vitest'
import { ApplicationUpdate } from './application_update'

afterEach(() => vi.unstubAllGlobals())

/** Simulates a phone that has one version and finds the next one in `registration`. */
function setUp(registration: EventTarget | Promise<EventTarget>) {
  const serviceWorker = { controller: {}, register: async () => registration }
  vi.stubGlobal('navigator', { serviceWorker: Object.assign(new EventTarget(), serviceWorker) })
  return new ApplicationUpdate()
}

it.each<[string, { waiting?: object; installing?: object }]>([
  ['waits', { waiting: {} }],
  ['is stored, though its registration does not know it yet', { installing: { state: 'installed' } }],
])('finds a version that %s before any event has reported it', async (_, found) => {
  const registration = Object.assign(new EventTarget(), {
    waiting: null,
    installing: null,
    update: async () => Object.assign(registration, found),
  })
  const update = setUp(registration)
  await update.start(Promise.resolve())
  expect(await update.find()).toBe(true)
})

it('waits for the registration, which the browser delays while it stores a version', async () => {
  const registration = Object.assign(new EventTarget(), {
    waiting: {},
    installing: null,
    update: async () => registration,
  })
  let answer = (_: EventTarget) => {}
  const update = setUp(
    new Promise((resolve) => {
      answer = resolve
    }),
  )
  void update.start(Promise.resolve())
  await new Promise((resolve) => setTimeout(resolve))
  const isFound = update.find()
  answer(registration)
  expect(await isFound).toBe(true)
})

it('notices a version that the browser has found before anybody listened', async () => {
  const installing = Object.assign(new EventTarget(), { state: 'installing' })
  const update = setUp(Object.assign(new EventTarget(), { waiting: null, installing }))
  await update.start(Promise.resolve())
  const isReady: boolean[] = []
  update.isReady$.subscribe((value) => isReady.push(value))
  installing.state = 'installed'
  installing.dispatchEvent(new Event('statechange'))
  expect(isReady).toEqual([false, true])
})
