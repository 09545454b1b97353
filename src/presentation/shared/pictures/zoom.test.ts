/*
 * Checks the pan and zoom arithmetic with content twice as wide as its frame, so that x has room
 * to move at scale 1 and y has none.
 */
import { expect, test } from 'vitest'
import { moveBy, startOfZoom, type ZoomLimits, zoomTo } from './zoom'

const limits: ZoomLimits = {
  frame: { width: 100, height: 100 },
  content: { width: 200, height: 100 },
  maxScale: 4,
}

test('keeps the point under the fingers in place, and the frame covered', () => {
  const start = startOfZoom(limits)
  expect(start).toEqual({ scale: 1, x: -50, y: 0 })
  // The start has x -50, so x becomes 100 - (100 + 50) * 2.5 = -275.
  const corner = zoomTo(start, 2.5, { x: 100, y: 100 }, limits)
  expect(corner).toEqual({ scale: 2.5, x: -275, y: -150 })
  expect(moveBy(corner, { x: -500, y: 500 }, limits)).toEqual({ scale: 2.5, x: -400, y: 0 })
  expect(zoomTo(corner, 9, { x: 0, y: 0 }, limits).scale).toBe(4)
  // Shrinking by 0.4 around the left edge gives x -110, which is limited to 100 - 200 = -100.
  expect(zoomTo(corner, 0.1, { x: 0, y: 0 }, limits)).toEqual({ scale: 1, x: -100, y: 0 })
})
