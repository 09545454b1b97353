/**
 * Runs as soon as there is nothing else to do, and not at once: what is in sight may still be loading. Answers the way
 * to call it off.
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
