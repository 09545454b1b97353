/** In milliseconds: nobody sees something new and presses it sooner. */
export const reaction = 400
/** In milliseconds: what a double tap takes at most, for what people tap again and again. */
export const doubleTap = 250

/**
 * For a while, taps pass an element by. Keyboards and screen readers press what they have named, wherever it stands.
 * Returns the way to end this sooner.
 */
export function letTapsPass(element: HTMLElement, pause: number): () => void {
  const end = () => element.style.removeProperty('pointer-events')
  element.style.pointerEvents = 'none'
  const timer = setTimeout(end, pause)
  return () => {
    clearTimeout(timer)
    end()
  }
}
