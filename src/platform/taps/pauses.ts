/** In milliseconds: nobody sees something new and presses it sooner. */
export const reaction = 500
/** In milliseconds: what a double tap takes at most, for what people tap again and again. */
export const doubleTap = 250

/** Calls `end` after a pause, which begins anew with each `again`, and three times as late at most. */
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
