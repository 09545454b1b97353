import { type PointerEvent, useRef } from 'react'
import { animate } from '@/platform/motion/animate'
import { idOf } from './use_row_window'

/** In pixels to the left: from there on letting go answers the message, and no further does it follow. */
const threshold = 50
const limit = 80
/** Below that a finger may still want to scroll or tap. */
const slop = 10
/** The phone's own gesture begins at its edge. */
const edge = 20

interface Swipe {
  readonly row: HTMLElement
  readonly x: number
  readonly y: number
  pull: number
}

/** Answers the message that a finger draws to the left. The bubble and the sign beside it follow the style `--pull`. */
export function useSwipeToReply(onReply: (localId: number) => void) {
  const swipe = useRef<Swipe | null>(null)

  const follow = ({ clientX, clientY, currentTarget, pointerId }: PointerEvent<HTMLElement>) => {
    const { current } = swipe
    if (!current) return
    const distance = current.x - clientX
    if (current.pull === 0) {
      if (Math.abs(clientY - current.y) > Math.max(slop, distance)) swipe.current = null
      if (distance < slop || !swipe.current) return
      currentTarget.setPointerCapture(pointerId)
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
    if (!current?.pull) return
    const { row, pull } = current
    delete row.dataset.pulled
    row.style.removeProperty('--pull')
    const from = { transform: `translateX(${-pull}px)` }
    const bubble = row.querySelector('.bubble')
    if (bubble) animate(bubble, [from, { transform: 'none' }], { duration: 250, easing: 'ease-out' })
    if (isMeant && pull >= threshold) onReply(idOf(row))
  }

  return {
    onPointerDown: ({
      clientX: x,
      clientY: y,
      isPrimary,
      pointerType,
      target,
    }: PointerEvent<HTMLElement>) => {
      const row = target instanceof Element && target.closest<HTMLElement>('[data-can-reply="true"]')
      const isStart = row && isPrimary && pointerType !== 'mouse' && x < innerWidth - edge
      swipe.current = isStart ? { row, x, y, pull: 0 } : null
    },
    onPointerMove: follow,
    onPointerUp: () => letGo(true),
    onPointerCancel: () => letGo(false),
  }
}
