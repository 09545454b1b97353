import { useCallback, useEffect, useRef, useState } from 'react'

const exitTime = 200

/**
 * Begins to hide a floating message after `showTime` milliseconds, or earlier by `leave`. Calls `onGone` once it is
 * hidden.
 */
export function useFloatingLife(showTime: number, onGone: () => void) {
  const [isLeaving, setLeaving] = useState(false)
  const gone = useRef(onGone)
  gone.current = onGone
  const leave = useCallback(() => setLeaving(true), [])
  useEffect(() => {
    const timer = isLeaving ? setTimeout(() => gone.current(), exitTime) : setTimeout(leave, showTime)
    return () => clearTimeout(timer)
  }, [isLeaving, leave, showTime])
  return { isLeaving, leave }
}
