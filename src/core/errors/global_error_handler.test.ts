import { afterEach, expect, it, vi } from 'vitest'
import { GlobalErrorHandler } from './global_error_handler'

afterEach(() => vi.unstubAllGlobals())

it('reports each uncaught error once, and ignores warnings of the browser', () => {
  const window = new EventTarget()
  vi.stubGlobal('window', window)
  const capture = vi.fn()
  const handler = new GlobalErrorHandler({ capture })
  handler.install()
  handler.install()

  const thrown = new Error('thrown')
  const rejected = new Error('rejected')
  window.dispatchEvent(Object.assign(new Event('error'), { error: thrown }))
  window.dispatchEvent(Object.assign(new Event('error'), { error: null, message: 'ResizeObserver loop' }))
  window.dispatchEvent(Object.assign(new Event('unhandledrejection'), { reason: rejected }))
  expect(capture.mock.calls).toEqual([
    [thrown, 'window.error', { isFatal: true }],
    [rejected, 'window.unhandledrejection', { isFatal: true }],
  ])
})
