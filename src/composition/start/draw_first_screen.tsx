import { renderToString } from 'react-dom/server'
import { composeFirstScreen } from '@/composition/service_locator'
import { memoryDevice } from '@/composition/test/memory_device'
import { AccountRouteBuilder } from '@/presentation/features/account/routing/account_route_builder'
import { FirstScreen } from './first_screen'

/** What a new device shows first, as HTML. Made while the application is built, in a thread of its own. */
export const drawing = await drawFirstScreen()

async function drawFirstScreen(): Promise<string> {
  const services = await composeFirstScreen(memoryDevice().ground)
  await services.get(AccountRouteBuilder).preload()
  // Letters have their usual size; with others, `main.ts` does not use the drawing.
  Object.assign(globalThis, {
    document: { documentElement: null },
    getComputedStyle: () => ({ fontSize: '16px' }),
  })
  return renderToString(<FirstScreen services={services} />)
}
