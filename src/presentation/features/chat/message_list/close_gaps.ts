import { animate, isMotionReduced } from '@/platform/motion/animate'
import { headingOf, idOf, rowsOf } from './use_row_window'

type Rows = readonly { readonly localId: number }[]

/**
 * Animates the rows that move down because messages below them were removed. Only for a list at its newest end:
 * anywhere else, the browser's scroll anchoring keeps the visible rows in place.
 */
export function closeGaps(view: HTMLElement, before: Rows, now: Rows, heightOf: (localId: number) => number) {
  if (isMotionReduced()) return
  const present = new Set(now.map(({ localId }) => localId))
  if (before.every(({ localId }) => present.has(localId))) return
  /** For each remaining row, by local id: how many pixels further up it was before. */
  const distances = new Map<number, number>()
  let gone = 0
  for (const { localId } of before) {
    if (present.has(localId)) distances.set(localId, gone)
    else gone += heightOf(localId)
  }
  for (const row of rowsOf(view)) {
    const distance = Math.min(distances.get(idOf(row)) ?? 0, innerHeight)
    if (distance === 0) continue
    const day = headingOf(row)
    for (const moved of day ? [row, day] : [row])
      animate(moved, [{ transform: `translateY(${-distance}px)` }, { transform: 'none' }], {
        duration: 220,
        easing: 'cubic-bezier(0.2, 0, 0, 1)',
      })
  }
}
