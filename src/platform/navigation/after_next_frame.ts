/** Runs once after the next frame has been drawn; where none is drawn (a hidden page, a test), after a moment. */
export function afterNextFrame(callback: () => void): void {
  let done = false
  const run = () => {
    if (done) return
    done = true
    clearTimeout(fallback)
    callback()
  }
  const fallback = setTimeout(run, 200)
  if ('requestAnimationFrame' in globalThis) requestAnimationFrame(() => setTimeout(run))
}
