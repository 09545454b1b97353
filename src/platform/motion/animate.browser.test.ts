import { expect, it, onTestFinished } from 'vitest'
import { cdp } from 'vitest/browser'
import { animate } from './animate'

it('an element that is animated again can still be touched, even if its page was covered meanwhile', async () => {
  const covered = document.body.appendChild(document.createElement('div'))
  onTestFinished(() => covered.remove())
  const element = covered.appendChild(document.createElement('div'))
  const cover = async (isCovered: boolean) => {
    covered.style.pointerEvents = isCovered ? 'none' : 'auto'
    await new Promise(requestAnimationFrame)
    await new Promise(requestAnimationFrame)
  }
  const move = async () => {
    await animate(element, [{ transform: 'translateY(80px)' }, { transform: 'none' }], 20).finished
    await new Promise(requestAnimationFrame)
  }
  await move()
  await cover(true)
  await cdp().send('HeapProfiler.collectGarbage')
  await cover(false)
  await move()
  expect(getComputedStyle(element).pointerEvents).toBe('auto')
})
