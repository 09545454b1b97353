import { renderToString } from 'react-dom/server'
import { composeFirstScreen } from '@/composition/service_locator'
import { memoryDevice } from '@/composition/test/memory_device'
import { AccountRouteBuilder } from '@/presentation/features/account/routing/account_route_builder'
import { FirstScreen } from './first_screen'

/** The first screen of a new device, as HTML. It is rendered during the build, in a worker thread. */
export const drawing = await drawFirstScreen()

async function drawFirstScreen(): Promise<string> {
  const services = await composeFirstScreen(memoryDevice().ground)
  await services.get(AccountRouteBuilder).preload()
  // Assumes the usual font size. On devices with another one, `main.ts` does not use this HTML.
  Object.assign(globalThis, {
    document: { documentElement: null },
    getComputedStyle: () => ({ fontSize: '16px' }),
  })
  return renderToString(<FirstScreen services={services} />)
}
