/*
 * Checks which frame and fit a picture gets in a room of 260 by 260, including long, tiny and
 * unknown ones.
 */
import { expect, it } from 'vitest'
import { frameOf } from './picture_frame'

// For example, 1000 by 3000 shrinks to about 87 by 260. The width is then raised to 120, which
// leaves a margin and gives "scale-down".
it.each([
  { picture: [800, 600], frame: [260, 195, 'cover'] },
  { picture: [1000, 3000], frame: [120, 260, 'scale-down'] },
  { picture: [4000, 1000], frame: [260, 120, 'scale-down'] },
  { picture: [150, 130], frame: [150, 130, 'cover'] },
  { picture: [40, 30], frame: [120, 120, 'scale-down'] },
  { picture: [0, 0], frame: [200, 200, 'cover'] },
])('shows a picture of $picture in a frame of $frame', ({ picture: [width = 0, height = 0], frame }) => {
  const found = frameOf({ width, height }, { width: 260, height: 260 })
  expect([Math.round(found.width), Math.round(found.height), found.fit]).toEqual(frame)
})
