import { expect, it } from 'vitest'
import { workerStores } from './worker_stores'

const stores = import.meta.glob<Record<string, unknown>>('../**/*_{dao,work}.ts', { eager: true })

/** Recognises values that `defineDatabaseWork` has created. */
const isWork = (value: unknown) =>
  typeof value === 'object' && value !== null && Object.keys(value).join() === 'name,run'

// The in-memory database does not use the list, so most other tests would not notice missing work.
it('the list for the worker contains all database work', () => {
  const defined = Object.values(stores).flatMap((store) => Object.values(store).filter(isWork))
  expect(defined.length).toBeGreaterThan(0)
  expect(new Set(workerStores.work)).toEqual(new Set(defined))
})
