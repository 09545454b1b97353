/*
 * Checks `placeBubble` and `drawTail` with plain numbers, without rendering anything. A common
 * screen and a helper for controls give the rectangles. The expected places follow from the limits
 * for room, margin and gap.
 */
import { expect, it } from 'vitest'
import { drawTail, placeBubble } from './bubble_place'

const screen = { left: 0, top: 24, right: 412, bottom: 900 }
const control = (left: number, top: number, width = 48, height = 48) => ({
  left,
  top,
  right: left + width,
  bottom: top + height,
})

// The last two rows lie on either side of the limit of 180 pixels: a control ending at 708 leaves
// 900 - 708 = 192 below it, one ending at 748 only 152.
it.each([
  ['below a menu in the corner', control(4, 28), { left: 12, side: 'below', edge: 82, tip: 16 }],
  ['above a button at the foot', control(348, 780), { left: 60, side: 'above', edge: 774, tip: 312 }],
  ['below, while there is enough room', control(182, 660), { left: 36, side: 'below', edge: 714, tip: 170 }],
  ['above, where there is more', control(182, 700), { left: 36, side: 'above', edge: 694, tip: 170 }],
])('places the bubble %s', (_, at, place) => {
  expect(placeBubble(at, screen)).toMatchObject({ ...place, width: 340 })
})

it('finds no place without enough room, and makes the bubble narrower on a small screen', () => {
  // There are 150 - 24 = 126 pixels above and 350 - 198 = 152 below, both under 180.
  expect(placeBubble(control(0, 150), { ...screen, bottom: 350 })).toBeNull()
  expect(placeBubble(control(0, 30), { ...screen, right: 320 })).toMatchObject({ left: 12, width: 296 })
})

it('draws a slanted tail to a control at the very edge of the screen', () => {
  // Without its leading M, the path splits into points. Their horizontal positions are about 22.63
  // at the base, 12.42 at the neck and 4 at the tip.
  const [base, neck, , tip] = drawTail({ tip: 4, width: 340 }).slice(1).split('L')
  expect(tip).toBe('4.00 0')
  const x = (point = '') => Number(point.split(' ')[0])
  expect(x(base)).toBeGreaterThan(x(neck))
  expect(x(neck)).toBeGreaterThan(4)
})
