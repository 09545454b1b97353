import type { PanelPlace } from '@/platform/navigation/navigator'

const gap = 6
/** As high as the menu with all that it can offer. */
const room = 270

/** Below the bubble where there is room, else above it; beside the finger when the bubble fills the screen. */
export function placeAt(bubble: DOMRect, side: 'left' | 'right', finger: number): PanelPlace {
  const left = side === 'left' ? bubble.left : bubble.right
  if (bubble.bottom + room < innerHeight)
    return { left, top: bubble.bottom + gap, corner: { vertical: 'top', horizontal: side } }
  if (bubble.top > room)
    return { left, top: bubble.top - gap, corner: { vertical: 'bottom', horizontal: side } }
  return { left, top: finger, corner: { vertical: 'top', horizontal: side } }
}
