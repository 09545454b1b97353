export interface Point {
  readonly x: number
  readonly y: number
}

/** How content is shown in a frame: its scale, and the position of its top left corner in the frame, in pixels. */
export interface Zoom extends Point {
  readonly scale: number
}

export interface ZoomLimits {
  readonly frame: { readonly width: number; readonly height: number }
  /** The size of the content at scale 1. */
  readonly content: { readonly width: number; readonly height: number }
  readonly maxScale: number
}

/** Shows the middle of the content, at scale 1. */
export function startOfZoom({ frame, content }: ZoomLimits): Zoom {
  return { scale: 1, x: (frame.width - content.width) / 2, y: (frame.height - content.height) / 2 }
}

/** Zooms around a point: the content there stays in place, unless an edge would come into the frame. */
export function zoomTo(zoom: Zoom, scale: number, point: Point, limits: ZoomLimits): Zoom {
  const { maxScale } = limits
  const reached = Math.min(maxScale, Math.max(1, scale))
  const growth = reached / zoom.scale
  const away = (from: number, middle: number) => middle - (middle - from) * growth
  return withinFrame({ scale: reached, x: away(zoom.x, point.x), y: away(zoom.y, point.y) }, limits)
}

export function moveBy(zoom: Zoom, { x, y }: Point, limits: ZoomLimits): Zoom {
  return withinFrame({ ...zoom, x: zoom.x + x, y: zoom.y + y }, limits)
}

/** Moves the content so that none of its edges is inside the frame. */
function withinFrame({ scale, x, y }: Zoom, { frame, content }: ZoomLimits): Zoom {
  const within = (place: number, room: number, size: number) =>
    Math.min(Math.max(place, room - size * scale), 0)
  return { scale, x: within(x, frame.width, content.width), y: within(y, frame.height, content.height) }
}
