import { expect, it, vi } from 'vitest'
import { AsyncMutex } from './async_mutex'

it('runs one action after another, in the order of the calls, even if one of them fails', async () => {
  const mutex = new AsyncMutex()
  const steps: string[] = []
  const action = (name: string, ms: number) => async () => {
    steps.push(`${name} begins`)
    await new Promise((resolve) => setTimeout(resolve, ms))
    steps.push(`${name} ends`)
    if (name === 'b') throw new Error('b failed')
    return name
  }
  const results = await Promise.allSettled([
    mutex.synchronized(action('a', 10)),
    mutex.synchronized(action('b', 0)),
    mutex.synchronized(action('c', 5)),
  ])
  expect(
    results.map((result) => (result.status === 'fulfilled' ? result.value : result.reason.message)),
  ).toEqual(['a', 'b failed', 'c'])
  expect(steps).toEqual(['a begins', 'a ends', 'b begins', 'b ends', 'c begins', 'c ends'])
})

it('drops an action that is cancelled before its turn, and no other', async () => {
  const mutex = new AsyncMutex()
  let endFirst = (_: string) => {}
  const results = [mutex.synchronized(() => new Promise<string>((end) => (endFirst = end)))]
  const cancel = new AbortController()
  const action = vi.fn(async () => 'never')
  const cancelled = mutex.cancellable(cancel.signal, action)
  results.push(mutex.cancellable(new AbortController().signal, async () => 'last'))
  cancel.abort()
  await expect(cancelled).rejects.toBe(cancel.signal.reason)
  await expect(mutex.cancellable(cancel.signal, action)).rejects.toBe(cancel.signal.reason)
  endFirst('first')
  await expect(Promise.all(results)).resolves.toEqual(['first', 'last'])
  expect(action).not.toHaveBeenCalled()
})
