import { type ReactNode, useEffect, useState } from 'react'

/** Shows its content after a short delay. For progress indicators, which would only flicker if loading is quick. */
export function Late({ children }: { children: ReactNode }) {
  const [isLate, setIsLate] = useState(false)
  useEffect(() => {
    const waiting = setTimeout(() => setIsLate(true), 300)
    return () => clearTimeout(waiting)
  }, [])
  return isLate && children
}
