import { type ReactNode, useEffect, useRef } from 'react'
import { keepTouches } from '@/platform/taps/keep_touches'
import { useZoom } from './use_zoom'

interface ZoomableViewProps {
  maxScale: number
  /** The scale after a double tap; another double tap resets it. */
  doubleTapScale: number
  /** Whether the user has gone on to something else, such as the next picture. This resets the zoom. */
  isLeft?: boolean
  /** Has to fill its container. */
  children: ReactNode
}

/**
 * A picture that users enlarge with two fingers or a double tap. While it is enlarged, one finger moves it. Otherwise,
 * one finger does what it does around the picture, such as turning the page.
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
