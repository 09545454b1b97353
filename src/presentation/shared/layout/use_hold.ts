import { type MouseEvent, type PointerEvent, type TouchEvent, useCallback, useEffect, useRef } from 'react'
import { isPressedByName } from '@/platform/taps/is_pressed_by_name'

/** In milliseconds: slightly less than it takes the browser to open its own menu. */
const holdTime = 450
/** In pixels: how far a finger may move during a long press, because it is never quite still. */
const slop = 10

/**
 * Handles a long press, and what replaces it on other devices: the right mouse button and the keyboard's menu key.
 * Browsers differ in which of these they report as "contextmenu", so the press is timed here.
 */
export function useHold(onHold: (event: MouseEvent) => void) {
  const press = useRef<{ x: number; y: number; timer: ReturnType<typeof setTimeout>; isOver: boolean }>(null)
  const end = useCallback(() => clearTimeout(press.current?.timer), [])
  useEffect(() => end, [end])
  return {
    onPointerDown: (event: PointerEvent) => {
      end()
      press.current = null
      if (!event.isPrimary || event.button !== 0) return
      const timer = setTimeout(() => {
        if (press.current) press.current.isOver = true
        onHold(event)
      }, holdTime)
      press.current = { x: event.clientX, y: event.clientY, timer, isOver: false }
    },
    onPointerMove: ({ clientX, clientY }: PointerEvent) => {
      const { current } = press
      if (current && Math.hypot(clientX - current.x, clientY - current.y) > slop) end()
    },
    onPointerUp: end,
    onPointerCancel: end,
    // The finger is lifted over whatever has opened, and must not tap it.
    onTouchEnd: (event: TouchEvent) => {
      if (press.current?.isOver && event.cancelable) event.preventDefault()
    },
    // Releasing the mouse button must not click what has opened, either.
    onClickCapture: (event: MouseEvent) => {
      if (press.current?.isOver && !isPressedByName(event.nativeEvent)) event.stopPropagation()
    },
    onContextMenu: (event: MouseEvent) => {
      end()
      if (press.current?.isOver) event.preventDefault()
      else onHold(event)
    },
  }
}
