/** A part of the window, in pixels. */
export interface Area {
  readonly left: number
  readonly top: number
  readonly right: number
  readonly bottom: number
}

export interface BubblePlace {
  readonly left: number
  readonly width: number
  /** The side of the control on which the bubble is. */
  readonly side: 'above' | 'below'
  /** The vertical position of the bubble's edge next to the control. From there, the bubble grows with its text. */
  readonly edge: number
  readonly maxHeight: number
  /** The horizontal position at which the tail points, from the left edge of the bubble. */
  readonly tip: number
}

/** Between the bubble and the left and right edges of the screen. */
const margin = 12
/** Between the bubble and the control. */
const gap = 6
const leastRoom = 180

const between = (least: number, value: number, most: number) => Math.max(least, Math.min(value, most))

export const intersection = (a: Area, b: Area): Area => ({
  left: Math.max(a.left, b.left),
  top: Math.max(a.top, b.top),
  right: Math.min(a.right, b.right),
  bottom: Math.min(a.bottom, b.bottom),
})

/**
 * Places a bubble below a control or, if there is too little room, above it. Returns null if neither side has enough.
 * `safe`: the screen without the phone's system bars.
 */
export function placeBubble(control: Area, safe: Area): BubblePlace | null {
  const above = control.top - safe.top
  const below = safe.bottom - control.bottom
  const room = Math.max(above, below)
  if (room < leastRoom) return null
  const isBelow = below >= leastRoom || below >= above
  const width = Math.min(340, safe.right - safe.left - 2 * margin)
  const centre = (control.left + control.right) / 2
  const left = between(safe.left + margin, centre - width / 2, safe.right - width - margin)
  return {
    left,
    width,
    side: isBelow ? 'below' : 'above',
    edge: isBelow ? control.bottom + gap : control.top - gap,
    maxHeight: (isBelow ? below : above) - gap,
    tip: centre - left,
  }
}

/** How far the tail stands out of the bubble's body. */
export const tailLength = 28

/** The tail of a bubble below its control, as an SVG path: an arrow from the body up to the tip. */
export function drawTail({ tip, width }: Pick<BubblePlace, 'tip' | 'width'>): string {
  // The tail begins inside the body, but not at its round corners. So it leans towards a control at the edge of the
  // screen.
  const base = { x: between(20, tip, width - 20), y: tailLength + 1 }
  const length = Math.hypot(base.x - tip, base.y)
  const along = { x: (base.x - tip) / length, y: base.y / length }
  const neck = { x: tip + 12 * along.x, y: 12 * along.y }
  const beside = ({ x, y }: typeof base, distance: number) =>
    `${(x - distance * along.y).toFixed(2)} ${(y + distance * along.x).toFixed(2)}`
  const points = [
    beside(base, -3),
    beside(neck, -3),
    beside(neck, -9),
    `${tip.toFixed(2)} 0`,
    beside(neck, 9),
    beside(neck, 3),
    beside(base, 3),
  ]
  return `M${points.join('L')}`
}
