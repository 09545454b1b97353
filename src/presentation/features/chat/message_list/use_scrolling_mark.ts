import { useRef } from 'react'

/** In milliseconds. */
const rest = 1200

/** Marks an element as being scrolled until it has rested for a moment. Nothing is rendered for it. */
export function useScrollingMark(): (view: HTMLElement) => void {
  const resting = useRef<ReturnType<typeof setTimeout>>(undefined)
  return (view) => {
    view.dataset.scrolling = ''
    clearTimeout(resting.current)
    resting.current = setTimeout(() => delete view.dataset.scrolling, rest)
  }
}
