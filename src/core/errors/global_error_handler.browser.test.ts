import { expect, it, vi } from 'vitest'
import { GlobalErrorHandler } from './global_error_handler'

const fail = async () => {
  await Promise.resolve()
  throw new Error('lost')
}

it.each<[what: string, work: () => unknown]>([
  ['an asynchronous function', fail],
  ['an asynchronous function with a finally callback', () => fail().finally(() => {})],
  [
    'a microtask',
    () =>
      queueMicrotask(() => {
        throw new Error('lost')
      }),
  ],
  ['a function of the browser', () => navigator.locks.request('test', fail)],
])('reports an uncaught error in %s once', async (_, work) => {
  const capture = vi.fn()
  const handler = new GlobalErrorHandler({ capture })
  handler.install()
  work()
  await vi.waitFor(() => expect(capture).toHaveBeenCalled())
  await new Promise((resolve) => setTimeout(resolve, 50))
  expect(capture.mock.calls).toEqual([
    [new Error('lost'), expect.stringMatching(/^window\./), { isFatal: true }],
  ])
})
