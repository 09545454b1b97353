import { useTheme } from '@mui/material'
import { type TouchEvent, useRef } from 'react'

/** In pixels. */
const shortestWay = 60

/**
 * Hears of each swipe to the side: 1 towards what comes next in the direction of reading, -1 back. The element must not
 * forbid the browser to scroll to the side (`touchAction`): after a quick swipe Chromium would then lose the next tap.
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

/** The finger moves something between the two, such as a row of chips. */
function scrollsSideways(touched: Element, page: Element): boolean {
  for (let element: Element | null = touched; element && element !== page; element = element.parentElement) {
    const canScroll = element.scrollWidth > element.clientWidth
    if (canScroll && ['auto', 'scroll'].includes(getComputedStyle(element).overflowX)) return true
  }
  return false
}
