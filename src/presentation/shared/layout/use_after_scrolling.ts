import { useRef } from 'react'

/**
 * For a tap that is about something to which a finger has turned or swiped. The browser scrolls by itself, and tells with
 * the next frame how far it has come: on a slow phone the tap is there before that. Runs the `act` of that frame, so
 * whoever hears of the scrolling must render at once: by a `Cubit`, or with `flushSync`.
 */
export function useAfterScrolling(act: () => void): () => void {
  const latest = useRef(act)
  latest.current = act
  const frame = useRef(0)
  return () => {
    // Of several taps on the same thing one counts.
    cancelAnimationFrame(frame.current)
    frame.current = requestAnimationFrame(() => latest.current())
  }
}
