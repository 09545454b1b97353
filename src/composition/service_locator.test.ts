import { expect, it } from 'vitest'
import { memoryDevice } from './memory_device'
import { composeApplication } from './service_locator'

it('can make everything that is registered', async () => {
  const services = await composeApplication(memoryDevice().ground)
  expect(() => services.resolveAll()).not.toThrow()
})
