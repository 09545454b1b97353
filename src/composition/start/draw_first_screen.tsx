import { renderToString } from 'react-dom/server'
import { composeFirstScreen } from '@/composition/service_locator'
import { memoryDevice } from '@/composition/test/memory_device'
import { FirstScreen } from './first_screen'

/** What a new device shows first, as HTML. Runs while the application is built, and so without a browser. */
export async function drawFirstScreen(): Promise<string> {
  const services = await composeFirstScreen(memoryDevice().ground)
  // Letters have their usual size; with others, `main.ts` does not use the drawing.
  const page = { document: { documentElement: null }, getComputedStyle: () => ({ fontSize: '16px' }) }
  Object.assign(globalThis, page)
  try {
    return renderToString(<FirstScreen services={services} />)
  } finally {
    for (const name of Object.keys(page)) Reflect.deleteProperty(globalThis, name)
  }
}
