/** In milliseconds: nobody sees something new and presses it sooner. */
export const reaction = 500
/** In milliseconds: what a double tap takes at most, for what people tap again and again. */
export const doubleTap = 250

/** Calls `end` after a pause, which begins anew with each call of what it returns, three times as late at most. */
export function waitForRest(pause: number, end: () => void): { again: () => void; stop: () => void } {
  const latest = performance.now() + 3 * pause
  let timer: ReturnType<typeof setTimeout>
  const stop = () => clearTimeout(timer)
  const again = () => {
    stop()
    timer = setTimeout(end, Math.min(pause, latest - performance.now()))
  }
  again()
  return { again, stop }
}

const ends = new WeakMap<HTMLElement, () => void>()

/**
 * For a while, taps pass an element by, and longer where they go on: whoever gives them has not seen it yet. Keyboards
 * and screen readers press what they have named, wherever it stands. Returns the way to end this sooner.
 */
export function letTapsPass(element: HTMLElement, pause: number): () => void {
  ends.get(element)?.()
  const { parentElement: behind } = element
  const hear = ({ target }: Event) => {
    if (target === behind) rest.again()
  }
  const end = () => {
    rest.stop()
    behind?.removeEventListener('pointerup', hear)
    element.style.removeProperty('pointer-events')
  }
  const rest = waitForRest(pause, end)
  ends.set(element, end)
  behind?.addEventListener('pointerup', hear)
  element.style.pointerEvents = 'none'
  return end
}
