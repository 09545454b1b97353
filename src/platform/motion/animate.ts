const latest = new WeakMap<Element, Animation>()

/**
 * Replaces `element.animate` for elements that are animated more than once, to work around a bug in Chromium. When the
 * last animation of an element is garbage-collected, Chromium keeps the styles that the element inherits at that
 * moment, and applies them again with the next animation. If the page was covered then, the element takes no taps any
 * more. So this function keeps the last animation for as long as the element exists.
 */
export function animate(
  element: Element,
  keyframes: Keyframe[],
  options: number | KeyframeAnimationOptions,
): Animation {
  const animation = element.animate(keyframes, options)
  latest.set(element, animation)
  return animation
}

export const isMotionReduced = (): boolean => matchMedia('(prefers-reduced-motion: reduce)').matches
