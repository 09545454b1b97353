import { useCallback, useEffect, useRef, useState } from 'react'

const exitTime = 200

/** The life of a floating message: it leaves by itself after `showTime`, or earlier on request, then reports. */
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
