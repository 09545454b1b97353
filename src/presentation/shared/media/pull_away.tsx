import { type PointerEvent, type ReactNode, useRef } from 'react'
import { animate } from '@/platform/motion/animate'
import { keepTouches } from '@/platform/taps/keep_touches'

/** In pixels. Below `slop`, a touch may still be another gesture. Beyond `enough`, letting go closes the view. */
const slop = 12
const enough = 110
/** In pixels per millisecond. A quick flick closes the view even after a shorter way. */
const flick = 0.6

interface Pull {
  readonly x: number
  readonly y: number
  readonly startedAt: number
  isPulled: boolean
}

interface PullAwayProps {
  onPulledAway: () => void
  children: ReactNode
}

/** Lets a finger pull the content away, up or down, to close it. Fills its container. */
export function PullAway({ onPulledAway, children }: PullAwayProps) {
  const pull = useRef<Pull | null>(null)

  const follow = ({ currentTarget, pointerId, clientX, clientY }: PointerEvent<HTMLElement>) => {
    const { current } = pull
    if (!current) return
    const way = clientY - current.y
    if (!current.isPulled) {
      if (Math.abs(clientX - current.x) > Math.max(slop, Math.abs(way))) pull.current = null
      if (Math.abs(way) < slop || !pull.current) return
      current.isPulled = true
      currentTarget.setPointerCapture(pointerId)
    }
    currentTarget.style.transform = `translateY(${way}px) scale(${1 - Math.min(0.2, Math.abs(way) / 2000)})`
  }
  const letGo = ({ currentTarget, clientY, timeStamp }: PointerEvent<HTMLElement>, isMeant: boolean) => {
    const { current } = pull
    pull.current = null
    if (!current?.isPulled) return
    const way = Math.abs(clientY - current.y)
    // The content stays where it was pulled to, because the page now closes with it.
    if (isMeant && (way > enough || way / (timeStamp - current.startedAt) > flick)) return onPulledAway()
    const { transform } = currentTarget.style
    currentTarget.style.transform = ''
    animate(currentTarget, [{ transform }, { transform: 'none' }], { duration: 200, easing: 'ease-out' })
  }
  return (
    <div
      ref={keepTouches}
      style={{ height: '100%', touchAction: 'pan-x' }}
      onPointerDown={({ target, isPrimary, pointerType, clientX: x, clientY: y, timeStamp: startedAt }) => {
        // In an enlarged picture, a finger moves the picture instead.
        const isFree = !(target instanceof Element && target.closest('[data-zoomed="true"]'))
        const begins = isPrimary && pointerType !== 'mouse' && isFree
        if (!pull.current?.isPulled) pull.current = begins ? { x, y, startedAt, isPulled: false } : null
      }}
      onPointerMove={follow}
      onPointerUp={(event) => letGo(event, true)}
      onPointerCancel={(event) => letGo(event, false)}
    >
      {children}
    </div>
  )
}
