/** Runs once after the next frame has been drawn; in a hidden page, which draws none, after a moment. */
export function afterNextFrame(callback: () => void): void {
  let done = false
  const run = () => {
    if (done) return
    done = true
    clearTimeout(fallback)
    callback()
  }
  const fallback = setTimeout(run, 200)
  requestAnimationFrame(() => setTimeout(run))
}
