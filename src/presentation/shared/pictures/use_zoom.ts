import {
  type MouseEvent,
  type PointerEvent,
  type RefObject,
  useLayoutEffect,
  useRef,
  useState,
  type WheelEvent,
} from 'react'
import { equalValues } from '@/platform/state_holders/equal_values'
import { moveBy, type Point, startOfZoom, type Zoom, type ZoomLimits, zoomTo } from './zoom'

interface ZoomOptions {
  /** The visible area. The content moves in it, and always covers it. */
  frame: RefObject<HTMLElement | null>
  /** Has to be at the top left of the frame, without a `transform` of its own. */
  content: RefObject<HTMLElement | null>
  maxScale: number
  /** The scale after a double tap; without it, double taps do nothing. */
  doubleTapScale?: number
}

/**
 * Lets users pan and zoom a view with fingers, mouse or wheel. Put the handlers on the element that takes the gestures.
 * It also needs a `touchAction` that leaves these gestures to the page, and `keepTouches`.
 */
export function useZoom({ frame, content, maxScale, doubleTapScale }: ZoomOptions) {
  const [isZoomed, setZoomed] = useState(false)
  const zoom = useRef<Zoom>({ scale: 1, x: 0, y: 0 })
  /** The limits for which `zoom` was last reset. */
  const room = useRef<ZoomLimits>(undefined)
  const fingers = useRef(new Map<number, Point>())

  const limits = (): ZoomLimits => ({
    frame: { width: frame.current?.clientWidth ?? 0, height: frame.current?.clientHeight ?? 0 },
    content: { width: content.current?.offsetWidth ?? 0, height: content.current?.offsetHeight ?? 0 },
    maxScale,
  })
  const show = (next: Zoom, isAnimated = false) => {
    zoom.current = next
    setZoomed(next.scale > 1)
    // Sets the style without rendering, because the content has to follow the fingers.
    Object.assign(content.current?.style ?? {}, {
      transformOrigin: '0 0',
      transform: `translate(${next.x}px, ${next.y}px) scale(${next.scale})`,
      transition: isAnimated ? 'transform 300ms ease-out' : 'none',
    })
  }
  /**
   * Returns the zoom, and resets it first if the size of the frame or the content has changed. The observer alone would
   * be too late: it reports a change with the next frame, and on a slow phone taps and movements come before that.
   */
  const fitZoom = (): Zoom => {
    const now = limits()
    if (!equalValues(now, room.current)) {
      room.current = now
      show(startOfZoom(now))
    }
    return zoom.current
  }
  const inFrame = ({ clientX, clientY }: { clientX: number; clientY: number }): Point => {
    const { left = 0, top = 0 } = frame.current?.getBoundingClientRect() ?? {}
    return { x: clientX - left, y: clientY - top }
  }

  const resized = useRef(fitZoom)
  resized.current = fitZoom
  useLayoutEffect(() => {
    const observer = new ResizeObserver(() => void resized.current())
    for (const { current: element } of [frame, content]) if (element) observer.observe(element)
    return () => observer.disconnect()
  }, [frame, content])

  const lift = ({ pointerId }: PointerEvent) => void fingers.current.delete(pointerId)
  const handlers = {
    onPointerDown: (event: PointerEvent) => void fingers.current.set(event.pointerId, inFrame(event)),
    onPointerMove: (event: PointerEvent) => {
      const before = fingers.current.get(event.pointerId)
      if (!before) return
      const now = inFrame(event)
      fingers.current.set(event.pointerId, now)
      const other = [...fingers.current].find(([id]) => id !== event.pointerId)?.[1]
      const moved = moveBy(
        fitZoom(),
        // If two fingers touch, moving one of them moves the point between them half as far.
        { x: (now.x - before.x) / (other ? 2 : 1), y: (now.y - before.y) / (other ? 2 : 1) },
        limits(),
      )
      if (!other) return show(moved)
      const growth = distance(now, other) / Math.max(1, distance(before, other))
      const middle = { x: (now.x + other.x) / 2, y: (now.y + other.y) / 2 }
      show(zoomTo(moved, moved.scale * growth, middle, limits()))
    },
    onPointerUp: lift,
    onPointerCancel: lift,
    onPointerLeave: lift,
    onClick: (event: MouseEvent) => {
      if (event.detail !== 2 || !doubleTapScale) return
      const before = fitZoom()
      const isSmall = before.scale === 1
      show(isSmall ? zoomTo(before, doubleTapScale, inFrame(event), limits()) : startOfZoom(limits()), true)
    },
  }
  /** Zooms with the mouse wheel. Only for a page that does not scroll. */
  const onWheel = (event: WheelEvent) => {
    const before = fitZoom()
    show(zoomTo(before, before.scale * 1.002 ** -event.deltaY, inFrame(event), limits()))
  }
  return { isZoomed, fitZoom, handlers, onWheel, reset: () => show(startOfZoom(limits())) }
}

function distance(one: Point, other: Point): number {
  return Math.hypot(one.x - other.x, one.y - other.y)
}
