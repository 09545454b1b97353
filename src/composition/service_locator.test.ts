import { expect, it } from 'vitest'
import { memoryDevice } from '@/composition/test/memory_device'
import { composeApplication, composeFirstScreen } from './service_locator'

it.each([composeFirstScreen, composeApplication])(
  'can make everything that %o registers',
  async (compose) => {
    const services = await compose(memoryDevice().ground)
    expect(() => services.resolveAll()).not.toThrow()
  },
)
