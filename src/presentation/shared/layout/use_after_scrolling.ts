import { useRef } from 'react'

/**
 * Returns a handler for a tap that concerns what the user has just scrolled to, such as "confirm" below a picker wheel.
 * Browsers report scrolling with the next frame, and on a slow phone the tap comes before that. So the returned handler
 * calls `act` in the next frame. By then, the "scroll" handler must have rendered its change, so it has to use a
 * `Cubit` or `flushSync`.
 */
export function useAfterScrolling(act: () => void): () => void {
  const latest = useRef(act)
  latest.current = act
  const frame = useRef(0)
  return () => {
    // Several quick taps count as one.
    cancelAnimationFrame(frame.current)
    frame.current = requestAnimationFrame(() => latest.current())
  }
}
