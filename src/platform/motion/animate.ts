const latest = new WeakMap<Element, Animation>()

/**
 * `element.animate`, for elements that are animated more than once. Chromium remembers what such an element inherited
 * when its last animation was collected as garbage, and gives it back with the next one: a page that was covered then
 * stays out of reach of all fingers. So the last animation of an element lives as long as the element.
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
