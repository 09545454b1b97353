import { useEffect, useState } from 'react'

/** How a row looks that has gone. */
export const goneStyle = { opacity: 0.4 } as const

/** In milliseconds, after the last one that has gone. */
const pause = 1000

interface LingeringRows<Row> {
  readonly rows: readonly Row[]
  /** It is still in sight, and takes no taps: give it `inert`. */
  readonly hasGone: (row: Row) => boolean
}

/**
 * For rows that a tap settles. Those that go leave their places only when no other follows for a moment: who settles one
 * after the other meets the one that they have aimed at. `rows` is the same array until they change.
 */
export function useLingeringRows<Row>(
  rows: readonly Row[],
  keyOf: (row: Row) => unknown = (row) => row,
): LingeringRows<Row> {
  const [standing, setStanding] = useState(rows)
  const known = new Map(rows.map((row) => [keyOf(row), row]))
  const shown = standing.map((row) => known.get(keyOf(row)) ?? row)
  const hasGone = (row: Row) => !known.has(keyOf(row))
  const gone = shown.filter(hasGone).length
  /** Nothing else has happened than that some have gone. */
  const isLingering = gone > 0 && shown.length - gone === rows.length
  if (!isLingering && standing !== rows) setStanding(rows)
  useEffect(() => {
    if (!isLingering) return
    const closingUp = setTimeout(() => setStanding(rows), pause)
    return () => clearTimeout(closingUp)
  }, [isLingering, rows])
  return { rows: isLingering ? shown : rows, hasGone }
}
