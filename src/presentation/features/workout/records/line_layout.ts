import { dayNumber } from '@/core/json/calendar_day'
import type { MeasurementPoint } from '@/domain/workout/records/body_measurement'

/** In pixels, like the margins around the line, which have space for the scale and the dates. */
export const chartHeight = 260
export const chartMargins = { left: 62, top: 16, right: 16, bottom: 40 } as const

interface LineLayout {
  readonly spots: readonly { readonly x: number; readonly y: number }[]
  /** The horizontal grid lines, from the top. */
  readonly levels: readonly { readonly y: number; readonly value: number }[]
}

const levelCount = 5

/** Places the points by date in a chart of this width, with some space above and below. */
export function layOutLine(points: readonly MeasurementPoint[], width: number): LineLayout {
  const { left, top, right, bottom } = chartMargins
  const room = { width: Math.max(1, width - left - right), height: chartHeight - top - bottom }
  const values = points.map(({ value }) => value)
  const [low, high] = [Math.min(...values), Math.max(...values)]
  const padding = Math.max((high - low) * 0.1, 0.5)
  const [floor, ceiling] = [low - padding, high + padding]
  const shares = timeShares(points)
  return {
    spots: points.map(({ value }, index) => ({
      x: left + room.width * (shares[index] ?? 0),
      y: top + (room.height * (ceiling - value)) / (ceiling - floor),
    })),
    levels: Array.from({ length: levelCount }, (_, index) => {
      const share = index / (levelCount - 1)
      return { y: top + room.height * share, value: ceiling - (ceiling - floor) * share }
    }),
  }
}

/** Returns the index of the point that is horizontally nearest to `x`. */
export function findNearest(points: readonly MeasurementPoint[], x: number, width: number): number {
  const distances = layOutLine(points, width).spots.map((spot) => Math.abs(spot.x - x))
  return distances.indexOf(Math.min(...distances))
}

/** How much of the period has passed at each point, from 0 to 1; 0.5 if it is a single day. */
function timeShares(points: readonly MeasurementPoint[]): number[] {
  const days = points.map(({ date }) => dayNumber(date))
  const [first = 0, last = 0] = [days[0], days.at(-1)]
  return days.map((day) => (last === first ? 0.5 : (day - first) / (last - first)))
}
