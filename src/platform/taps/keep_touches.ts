/**
 * For elements with `touchAction`: `<div ref={keepTouches} style={{ touchAction: 'pan-y' }}>`. Cancels the browser's
 * handling of swipes that `touchAction` reserves for the page. Otherwise Chromium would lose the next tap after a quick
 * swipe. Not for long lists, because their scrolling would have to wait for the page.
 */
export function keepTouches(element: HTMLElement | null): () => void {
  const ending = new AbortController()
  let start = { x: 0, y: 0 }
  let isKept = false
  const begin = ({ touches }: TouchEvent) => {
    const touch = touches[0]
    if (!touch || touches.length > 1) return
    start = { x: touch.clientX, y: touch.clientY }
    isKept = false
  }
  const keep = (event: TouchEvent) => {
    const touch = event.touches[0]
    if (!touch || !element || !event.cancelable) return
    const [x, y] = [Math.abs(touch.clientX - start.x), Math.abs(touch.clientY - start.y)]
    const isOurs = () => !getComputedStyle(element).touchAction.includes(x > y ? 'pan-x' : 'pan-y')
    // The first "touchmove" decides, because Chromium lets only that one be cancelled. A tap causes none.
    isKept ||= event.touches.length > 1 || isOurs()
    if (isKept) event.preventDefault()
  }
  element?.addEventListener('touchstart', begin, { passive: true, signal: ending.signal })
  element?.addEventListener('touchmove', keep, { passive: false, signal: ending.signal })
  return () => ending.abort()
}
