import { useRef } from 'react'

/** In milliseconds. */
const rest = 1200

/** Returns a function that marks an element as being scrolled until it rests for a moment. Causes no render. */
export function useScrollingMark(): (view: HTMLElement) => void {
  const resting = useRef<ReturnType<typeof setTimeout>>(undefined)
  return (view) => {
    view.dataset.scrolling = ''
    clearTimeout(resting.current)
    resting.current = setTimeout(() => delete view.dataset.scrolling, rest)
  }
}
