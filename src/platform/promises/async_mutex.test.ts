import { expect, it } from 'vitest'
import { AsyncMutex } from './async_mutex'

it('runs one action after another, in the order of the calls, whatever becomes of them', async () => {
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
