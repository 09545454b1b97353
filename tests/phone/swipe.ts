import type { Phone } from './phone'

interface Place {
  x: number
  y: number
}

/**
 * Swipes with a real touch, so that the browser may react to it as well, as on a phone. With a `pause` in milliseconds
 * between its 16 steps, the finger is as slow as that of somebody who reads.
 */
export async function swipe({ page }: Phone, from: Place, to: Place, pause = 0) {
  const touches = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', touchPoints: Place[]) =>
    touches.send('Input.dispatchTouchEvent', { type, touchPoints })
  const steps = pause ? 16 : 4
  await touch('touchStart', [from])
  for (let step = 1; step <= steps; step++) {
    const part = step / steps
    await touch('touchMove', [{ x: from.x + (to.x - from.x) * part, y: from.y + (to.y - from.y) * part }])
    await new Promise((passed) => setTimeout(passed, pause))
  }
  await touch('touchEnd', [])
  await touches.detach()
}
