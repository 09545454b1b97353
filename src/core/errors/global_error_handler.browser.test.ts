import { expect, it, vi } from 'vitest'
import { GlobalErrorHandler } from './global_error_handler'

it('hears of a promise that nobody caught', async () => {
  const capture = vi.fn()
  new GlobalErrorHandler({ capture }).install()
  const lost = new Error('lost')
  const work = async () => {
    await Promise.resolve()
    throw lost
  }
  void work()
  await vi.waitFor(() => expect(capture).toHaveBeenCalled())
  expect(capture).toHaveBeenCalledExactlyOnceWith(lost, 'window.unhandledrejection', { isFatal: true })
})
