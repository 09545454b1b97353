import { type TouchEvent as ReactTouchEvent, useRef } from 'react'
import { animate } from '@/platform/motion/animate'
import { idOf } from './use_row_window'

/** In pixels to the left. Lifting the finger beyond `threshold` answers the message. The bubble stops at `limit`. */
const threshold = 50
const limit = 80
/** In pixels. A shorter movement may still become a scroll or a tap. */
const slop = 10
/** The greatest slope of a swipe. Steeper movements scroll the list, because Chromium decides in the same way. */
const steepest = 0.8
/** In pixels. A swipe that begins this close to the right edge of the screen is a gesture of the phone itself. */
const edge = 20

interface Swipe {
  readonly row: HTMLElement
  readonly x: number
  readonly y: number
  readonly startedAt: number
  /** Removes the listeners for the finger. */
  readonly leave: () => void
  pull: number
}

/**
 * Answers a message that is swiped to the left. The bubble and the icon beside it follow the CSS variable `--pull`. The
 * `touchAction` of the rows must allow horizontal scrolling, or Chromium would lose the next tap after a quick swipe.
 * So the browser takes the pointer for its own scrolling, and only touch events tell where the finger is.
 */
export function useSwipeToReply(onReply: (localId: number) => void) {
  const swipe = useRef<Swipe | null>(null)
  const reply = useRef(onReply)
  reply.current = onReply

  const follow = ({ touches, timeStamp }: TouchEvent) => {
    const { current } = swipe
    const touch = touches[0]
    // Chromium can repeat the last movement of the previous touch.
    if (!current || !touch || timeStamp < current.startedAt) return
    // After a long press has opened the menu, the finger moves on to a menu entry. That is no swipe.
    if (current.row.dataset.pressed) return letGo(false)
    const distance = current.x - touch.clientX
    if (current.pull === 0) {
      const height = Math.abs(touch.clientY - current.y)
      if (Math.max(distance, height) < slop) return
      if (height > distance * steepest) return letGo(false)
      current.row.dataset.pulled = 'true'
    }
    const pull = Math.max(1, Math.min(distance, limit))
    if (pull >= threshold && current.pull < threshold) navigator.vibrate?.(10)
    current.pull = pull
    current.row.style.setProperty('--pull', String(pull))
  }

  const letGo = (isMeant: boolean) => {
    const { current } = swipe
    swipe.current = null
    current?.leave()
    if (!current?.pull) return
    const { row, pull } = current
    delete row.dataset.pulled
    row.style.removeProperty('--pull')
    const from = { transform: `translateX(${-pull}px)` }
    const bubble = row.querySelector('.bubble')
    if (bubble) animate(bubble, [from, { transform: 'none' }], { duration: 250, easing: 'ease-out' })
    if (isMeant && pull >= threshold) reply.current(idOf(row))
  }

  return {
    onTouchStart: ({ touches, target, timeStamp: startedAt }: ReactTouchEvent) => {
      letGo(false)
      const touch = touches[0]
      const row = target instanceof Element && target.closest<HTMLElement>('[data-can-reply="true"]')
      if (!row || !touch || touches.length > 1 || touch.clientX >= innerWidth - edge) return
      const leaving = new AbortController()
      const options = { signal: leaving.signal, passive: true }
      // The listeners are on the touched element itself: if it is replaced meanwhile, no other element gets the touch
      // events.
      target.addEventListener('touchmove', follow as EventListener, options)
      target.addEventListener('touchend', () => letGo(true), options)
      target.addEventListener('touchcancel', () => letGo(false), options)
      swipe.current = {
        row,
        x: touch.clientX,
        y: touch.clientY,
        startedAt,
        leave: () => leaving.abort(),
        pull: 0,
      }
    },
  }
}
