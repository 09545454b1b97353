import { useEffect, useState } from 'react'

/** In milliseconds, after the last one that has gone. */
const pause = 1000

interface LingeringRows<Row> {
  readonly rows: readonly Row[]
  /** It is still in sight, and takes no taps: give it `inert`. */
  readonly hasGone: (row: Row) => boolean
}

/**
 * For rows that a tap settles. Those that go leave their places only when no other follows for a moment: who settles one
 * after the other meets the one that they have aimed at.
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
  const doLinger = gone > 0 && shown.length - gone === rows.length
  if (!doLinger && standing !== rows) setStanding(rows)
  useEffect(() => {
    if (!doLinger) return
    const closingUp = setTimeout(() => setStanding(rows), pause)
    return () => clearTimeout(closingUp)
  }, [doLinger, rows])
  return { rows: doLinger ? shown : rows, hasGone }
}
