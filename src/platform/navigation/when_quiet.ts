/**
 * Runs the callback when the browser is idle: not in the first half second, when the visible page may still be loading,
 * and after 2.5 seconds at the latest. Returns a function that cancels it.
 */
export function whenQuiet(run: () => void): () => void {
  let waiting: number
  const start = setTimeout(() => {
    waiting = requestIdleCallback(run, { timeout: 2000 })
  }, 500)
  return () => {
    clearTimeout(start)
    cancelIdleCallback(waiting)
  }
}
