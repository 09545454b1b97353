import { animate, isMotionReduced } from '@/platform/motion/animate'

/** So far the content moves at most, in parts of the view: the rest of a long way is leapt over. */
const longest = 0.8

/** How far the content that still slides is from its place. */
export const slidOff = (content: HTMLElement): number =>
  new DOMMatrixReadOnly(getComputedStyle(content).transform).m42

/**
 * Lets the content come from where it was. It stands in its new place at once, so nothing has to wait for the
 * movement, and a finger can take over at any time.
 */
export function slide(content: HTMLElement, distance: number): void {
  if (Math.abs(distance) < 1 || isMotionReduced()) return
  const most = innerHeight * longest
  const from = Math.max(-most, Math.min(distance, most))
  animate(content, [{ transform: `translateY(${from}px)` }, { transform: 'none' }], {
    duration: 300,
    easing: 'cubic-bezier(0.2, 0, 0, 1)',
  })
}
