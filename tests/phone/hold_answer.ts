import type { Route } from 'playwright-core'
import type { Phone } from './phone'

/** Holds back the next request to this address. The returned function lets it go, and waits until the answer is shown. */
export async function holdAnswer(phone: Phone, address: RegExp): Promise<() => Promise<void>> {
  let hold = (_: Route) => {}
  const held = new Promise<Route>((resolve) => (hold = resolve))
  await phone.page.route(address, hold, { times: 1 })
  return async () => {
    const route = await held
    await route.continue()
    await route.request().response()
    await phone.settle()
  }
}
