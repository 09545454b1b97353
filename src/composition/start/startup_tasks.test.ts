/*
 * Checks with fake timers that a failing or hanging task is reported and does not stop the others.
 */
import { expect, it, vi } from 'vitest'
import { DefaultGuard } from '@/core/errors/default_guard'
import { StartupTasks } from './startup_tasks'

it('runs every task and reports those that fail or hang', async () => {
  vi.useFakeTimers()
  const reports: string[] = []
  const tasks = new StartupTasks(
    new DefaultGuard({ capture: (error, origin) => reports.push(`${origin} ${error}`) }),
  )
  const done = vi.fn()
  tasks.addAfterFirstFrame('push', () => new Promise(() => {}))
  tasks.addAfterFirstFrame('media', () => Promise.reject(new Error('gone')))
  tasks.addCleanup('messages', done)
  tasks.runAfterFirstFrame()
  // Added after the first frame, so it runs at once.
  tasks.addAfterFirstFrame('late', done)
  await vi.advanceTimersByTimeAsync(300_000)
  vi.useRealTimers()
  expect(done).toHaveBeenCalledTimes(2)
  // The rejection is reported first; the hanging task follows only after 60,000 of the 300,000
  // milliseconds, and just once.
  expect(reports).toEqual([
    'Guard:media Error: gone',
    'Guard:push DegradedOperationError(push): not done after a minute',
  ])
})
