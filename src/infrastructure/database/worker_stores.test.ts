import { expect, it } from 'vitest'
import { workerStores } from './worker_stores'

const stores = import.meta.glob<Record<string, unknown>>('../**/*_{dao,work}.ts', { eager: true })

/** What `defineDatabaseWork` makes. */
const isWork = (value: unknown) =>
  typeof value === 'object' && value !== null && Object.keys(value).join() === 'name,run'

// In memory everything runs without the list; only the browser would miss what is not in it.
it('the worker knows all work of the stores', () => {
  const defined = Object.values(stores).flatMap((store) => Object.values(store).filter(isWork))
  expect(defined.length).toBeGreaterThan(0)
  expect(new Set(workerStores.work)).toEqual(new Set(defined))
})
