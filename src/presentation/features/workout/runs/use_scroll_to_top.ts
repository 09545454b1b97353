import { useEffect, useRef } from 'react'

/** For the element that scrolls: the next stage begins at its top. */
export function useScrollToTop(completed: number) {
  const scroller = useRef<HTMLDivElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: each stage that is done counts
  useEffect(() => void scroller.current?.scrollTo({ top: 0, behavior: 'smooth' }), [completed])
  return scroller
}
