import { expect, it } from 'vitest'
import { findNearest, layOutLine } from './line_layout'

const point = (day: number, value: number) => ({ date: new Date(2025, 2, day), value })
/** In pixels. Between the margins, 100 are left for the line. */
const width = 178

it('places points by their dates and values', () => {
  // In some places, daylight saving time begins in between.
  const { spots, levels } = layOutLine([point(21, 70), point(24, 75), point(31, 80)], width)
  expect(spots.map(({ x }) => Math.round(x))).toEqual([62, 92, 162])
  expect(spots.map(({ y }) => Math.round(y))).toEqual([203, 118, 33])
  expect(levels.map(({ value }) => value)).toEqual([81, 78, 75, 72, 69])
})

it('shows a single value in the middle, with some room around it', () => {
  const { spots, levels } = layOutLine([point(1, 70)], width)
  expect(spots).toEqual([{ x: 112, y: 118 }])
  expect([levels[0]?.value, levels.at(-1)?.value]).toEqual([70.5, 69.5])
})

it.each([
  [0, 0],
  [75, 0],
  [80, 1],
  [500, 2],
])('at %i pixels, point %i is the nearest', (x, expected) => {
  expect(findNearest([point(21, 70), point(24, 75), point(31, 80)], x, width)).toBe(expected)
})
