import { animate, isMotionReduced } from '@/platform/motion/animate'

/** The longest animated distance, as a fraction of the window's height. The rest of a longer way is skipped. */
const longest = 0.8

/** Returns how many pixels the content is away from its final position during an animation. */
export const slidOff = (content: HTMLElement): number =>
  new DOMMatrixReadOnly(getComputedStyle(content).transform).m42

/**
 * Animates the content from its old position to the new one. The layout changes at once, so nothing has to wait for the
 * animation, and the user can scroll at any time.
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
