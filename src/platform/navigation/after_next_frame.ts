/** Runs `callback` once after the next frame. If none is drawn (in a hidden page or a test), runs it after 0.2 s. */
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
