import { expect, test, vi } from 'vitest'
import { cdp } from 'vitest/browser'
import { keepTouches } from './keep_touches'

const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
  cdp().send('Input.dispatchTouchEvent', { type, touchPoints })

test('the first tap after a quick swipe is not lost, even if `touch-action` forbids the swipe to scroll', async () => {
  const onClick = vi.fn()
  const button = document.createElement('button')
  Object.assign(button.style, { position: 'fixed', inset: 0, touchAction: 'pan-y' })
  button.onclick = onClick
  document.body.append(button)
  keepTouches(button)
  await touch('touchStart', { x: 300, y: 400 })
  for (const x of [293, 260, 220, 180, 140, 100]) await touch('touchMove', { x, y: 400 })
  await touch('touchEnd')
  await touch('touchStart', { x: 200, y: 300 })
  await touch('touchEnd')
  await expect.poll(() => onClick.mock.calls.length).toBe(1)
  button.remove()
})
