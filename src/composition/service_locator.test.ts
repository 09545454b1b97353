/*
 * Checks that all registered services can be created, since a forgotten registration shows up only
 * when something looks the service up.
 */
import { expect, it } from 'vitest'
import { memoryDevice } from '@/composition/test/memory_device'
import { composeApplication, composeFirstScreen } from './service_locator'
import { LaterSubsystems } from './subsystem'

it.each([composeFirstScreen, composeApplication])(
  'creates every service that %o registers',
  async (compose) => {
    const services = await compose(memoryDevice().ground)
    expect(() => services.resolveAll()).not.toThrow()
  },
)

it('creates every service, whichever group of pages is opened first', async () => {
  const start = async () => {
    const services = await composeFirstScreen(memoryDevice().ground)
    await services.get(LaterSubsystems).begin()
    return services
  }
  const { firstUses } = await start()
  // Each round composes afresh, because a first use may leave its services behind. With three
  // groups, the rounds open group 0, 1 and 2, each as the first.
  for (const index of firstUses.keys()) {
    const services = await start()
    await services.firstUses[index]?.()
    expect(() => services.resolveAll()).not.toThrow()
  }
})
