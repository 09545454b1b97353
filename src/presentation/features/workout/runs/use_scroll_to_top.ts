import { useEffect, useRef } from 'react'

/** Returns a ref for a scrolling element, which goes back to its top whenever a stage is finished. */
export function useScrollToTop(completed: number) {
  const scroller = useRef<HTMLDivElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs after each finished stage
  useEffect(() => void scroller.current?.scrollTo({ top: 0, behavior: 'smooth' }), [completed])
  return scroller
}
