import { useTheme } from '@mui/material'
import { type TouchEvent, useRef } from 'react'

/** In pixels. */
const shortestWay = 60

/**
 * Calls `onSwipe` for each horizontal swipe: with 1 towards the next page, with -1 towards the previous one. The
 * element must not forbid horizontal scrolling by its `touchAction`, because Chromium would then lose the next tap
 * after a quick swipe.
 */
export function useSwipe(onSwipe: (step: 1 | -1) => void) {
  const next = useTheme().direction === 'rtl' ? 1 : -1
  const start = useRef<{ x: number; y: number } | null>(null)
  return {
    onTouchStart: ({ touches, target, currentTarget }: TouchEvent) => {
      const touch = touches[0]
      const isOurs = touches.length === 1 && !scrollsSideways(target as Element, currentTarget)
      start.current = touch && isOurs ? { x: touch.clientX, y: touch.clientY } : null
    },
    onTouchEnd: ({ changedTouches }: TouchEvent) => {
      const touch = changedTouches[0]
      if (!touch || !start.current) return
      const x = touch.clientX - start.current.x
      const y = touch.clientY - start.current.y
      start.current = null
      if (Math.abs(x) > Math.max(shortestWay, 2 * Math.abs(y))) onSwipe(Math.sign(x) === next ? 1 : -1)
    },
  }
}

/** Whether the finger is on something within the page that scrolls sideways itself, such as a row of chips. */
function scrollsSideways(touched: Element, page: Element): boolean {
  for (let element: Element | null = touched; element && element !== page; element = element.parentElement) {
    const canScroll = element.scrollWidth > element.clientWidth
    if (canScroll && ['auto', 'scroll'].includes(getComputedStyle(element).overflowX)) return true
  }
  return false
}
