import { type ReactNode, useEffect, useState } from 'react'

/** Signs of waiting come only when it takes long enough to be noticed. */
export function Late({ children }: { children: ReactNode }) {
  const [isLate, setIsLate] = useState(false)
  useEffect(() => {
    const waiting = setTimeout(() => setIsLate(true), 300)
    return () => clearTimeout(waiting)
  }, [])
  return isLate && children
}
