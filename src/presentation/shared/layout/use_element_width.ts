import { type RefObject, useLayoutEffect, useRef, useState } from 'react'

/**
 * Returns a ref for an element, and its width in pixels: 0 until it is laid out. Only for layouts that CSS cannot
 * express.
 */
export function useElementWidth<E extends HTMLElement>(): [RefObject<E | null>, number] {
  const element = useRef<E>(null)
  const [width, setWidth] = useState(0)
  useLayoutEffect(() => {
    if (!element.current) return
    setWidth(element.current.clientWidth)
    const observer = new ResizeObserver(([entry]) => entry && setWidth(entry.contentRect.width))
    observer.observe(element.current)
    return () => observer.disconnect()
  }, [])
  return [element, width]
}
