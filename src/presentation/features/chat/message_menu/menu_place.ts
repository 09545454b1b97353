import type { PanelPlace } from '@/platform/navigation/navigator'

const gap = 6
/** The height of the menu with all possible entries, in pixels. */
const room = 270

/** Places the menu below the bubble if there is room, else above it, else at the finger. */
export function placeAt(bubble: DOMRect, side: 'left' | 'right', finger: number): PanelPlace {
  const left = side === 'left' ? bubble.left : bubble.right
  if (bubble.bottom + room < innerHeight)
    return { left, top: bubble.bottom + gap, corner: { vertical: 'top', horizontal: side } }
  if (bubble.top > room)
    return { left, top: bubble.top - gap, corner: { vertical: 'bottom', horizontal: side } }
  return { left, top: finger, corner: { vertical: 'top', horizontal: side } }
}
