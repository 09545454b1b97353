/*
 * Watches an element until it first intersects the viewport, then stays true.
 */
import { type RefObject, useEffect, useState } from 'react'

/** Whether the element has been visible, for lazy loading. */
export function useHasBeenSeen(element: RefObject<Element | null>): boolean {
  const [isSeen, setSeen] = useState(false)
  useEffect(() => {
    // Setting `isSeen` reruns the effect: the cleanup disconnects the observer, and no new one is
    // made.
    if (isSeen || !element.current) return
    const observer = new IntersectionObserver((entries) => {
      if (entries.some(({ isIntersecting }) => isIntersecting)) setSeen(true)
    })
    observer.observe(element.current)
    return () => observer.disconnect()
  }, [element, isSeen])
  return isSeen
}
