export interface Point {
  readonly x: number
  readonly y: number
}

/** Content in a frame: how large it is shown, and where its top left corner lies in the frame, in pixels. */
export interface Zoom extends Point {
  readonly scale: number
}

export interface ZoomLimits {
  readonly frame: { readonly width: number; readonly height: number }
  /** As the content is laid out by itself. */
  readonly content: { readonly width: number; readonly height: number }
  readonly maxScale: number
}

/** The content in the middle of its frame, as large as it is by itself. */
export function startOfZoom({ frame, content }: ZoomLimits): Zoom {
  return { scale: 1, x: (frame.width - content.width) / 2, y: (frame.height - content.height) / 2 }
}

/** What lies under the point stays there. */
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

/** No edge of the content comes into the frame. */
function withinFrame({ scale, x, y }: Zoom, { frame, content }: ZoomLimits): Zoom {
  const within = (place: number, room: number, size: number) =>
    Math.min(Math.max(place, room - size * scale), 0)
  return { scale, x: within(x, frame.width, content.width), y: within(y, frame.height, content.height) }
}
