import { type TouchEvent as ReactTouchEvent, useRef } from 'react'
import { animate } from '@/platform/motion/animate'
import { idOf } from './use_row_window'

/** In pixels to the left: from there on letting go answers the message, and no further does it follow. */
const threshold = 50
const limit = 80
/** Below that a finger may still want to scroll or tap. */
const slop = 10
/** What goes up or down more than this part of its way to the side scrolls the list: so Chromium tells them apart. */
const steepest = 0.8
/** The phone's own gesture begins at its edge. */
const edge = 20

interface Swipe {
  readonly row: HTMLElement
  readonly x: number
  readonly y: number
  readonly startedAt: number
  /** No longer hears of the finger. */
  readonly leave: () => void
  pull: number
}

/**
 * Answers the message that a finger draws to the left. The bubble and the sign beside it follow the style `--pull`. The
 * rows must not forbid the browser to scroll to the side (`touchAction`): after a quick swipe Chromium would then lose
 * the next tap. So it takes the pointer for its own scrolling, and only touches tell where the finger goes.
 */
export function useSwipeToReply(onReply: (localId: number) => void) {
  const swipe = useRef<Swipe | null>(null)
  const reply = useRef(onReply)
  reply.current = onReply

  const follow = ({ touches, timeStamp }: TouchEvent) => {
    const { current } = swipe
    const touch = touches[0]
    // Chromium can tell the last movement of the touch before once more.
    if (!current || !touch || timeStamp < current.startedAt) return
    // A finger that has opened the menu goes on to one of its entries.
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
      // What was touched may be replaced meanwhile. It alone hears of the finger then.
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
