import { type ReactNode, useEffect, useRef } from 'react'
import { keepTouches } from '@/platform/taps/keep_touches'
import { useZoom } from './use_zoom'

interface ZoomableViewProps {
  maxScale: number
  /** How large a double tap makes the view; another one ends it. */
  doubleTapScale: number
  /** A view that is left comes back as it was at first. */
  isLeft?: boolean
  /** Fills the room that it is given. */
  children: ReactNode
}

/**
 * A picture that two fingers or a double tap enlarge. A finger moves it then; before that it does what it does around
 * here, such as turning the page.
 */
export function ZoomableView({ maxScale, doubleTapScale, isLeft = false, children }: ZoomableViewProps) {
  const frame = useRef<HTMLDivElement>(null)
  const content = useRef<HTMLDivElement>(null)
  const { isZoomed, handlers, reset } = useZoom({ frame, content, maxScale, doubleTapScale })
  useEffect(() => keepTouches(frame.current), [])
  const leave = useRef(reset)
  useEffect(() => {
    if (isLeft) leave.current()
  }, [isLeft])
  return (
    <div
      ref={frame}
      data-zoomed={isZoomed}
      {...handlers}
      style={{
        width: '100%',
        height: '100%',
        overflow: 'hidden',
        touchAction: isZoomed ? 'none' : 'pan-x pan-y',
      }}
    >
      <div ref={content} style={{ width: '100%', height: '100%' }}>
        {children}
      </div>
    </div>
  )
}
