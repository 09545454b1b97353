import type { Phone } from './phone'

interface Place {
  x: number
  y: number
}

/** A real finger on the screen: the browser may make something of it too, as on a phone. */
export async function swipe({ page }: Phone, from: Place, to: Place) {
  const touches = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', touchPoints: Place[]) =>
    touches.send('Input.dispatchTouchEvent', { type, touchPoints })
  await touch('touchStart', [from])
  for (const part of [0.25, 0.5, 0.75, 1]) {
    await touch('touchMove', [{ x: from.x + (to.x - from.x) * part, y: from.y + (to.y - from.y) * part }])
  }
  await touch('touchEnd', [])
  await touches.detach()
}
