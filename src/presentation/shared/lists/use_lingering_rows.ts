import { useEffect, useState } from 'react'

/** The look of a removed row. */
export const goneStyle = { opacity: 0.4 } as const

/** In milliseconds: how long removed rows stay after the last removal. */
const pause = 1000

interface LingeringRows<Row> {
  readonly rows: readonly Row[]
  /** Whether the row was removed but is still in sight. Give it `inert`, so that it takes no taps. */
  readonly hasGone: (row: Row) => boolean
}

/**
 * For rows that are removed when the user deals with them, such as requests. Removed rows keep their places until no
 * other has been removed for a moment. Otherwise the others would move up, and the next tap could hit the wrong one.
 * While no removed row is shown, `rows` is the given array.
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
  /** Some rows were removed, and none was added. */
  const isLingering = gone > 0 && shown.length - gone === rows.length
  if (!isLingering && standing !== rows) setStanding(rows)
  useEffect(() => {
    if (!isLingering) return
    const closingUp = setTimeout(() => setStanding(rows), pause)
    return () => clearTimeout(closingUp)
  }, [isLingering, rows])
  return { rows: isLingering ? shown : rows, hasGone }
}
