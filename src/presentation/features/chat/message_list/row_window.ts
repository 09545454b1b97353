/**
 * Which rows of a virtualized list are rendered. Indexes and pixels count from the newest message. Empty space on both
 * sides replaces the other rows.
 */
export interface RowWindow {
  readonly start: number
  readonly end: number
  readonly roomBelow: number
  readonly roomAbove: number
}

type Rows = readonly { readonly localId: number }[]

/** In pixels, for rows that were never rendered. Constant, because a changing average would make long chats jump. */
const usualHeight = 64
/** Up to this many new rows are rendered without checking whether they are visible. */
const fewRows = 12

/** The heights of rows, measured when they were last rendered. */
export class RowHeights {
  private readonly known = new Map<number, { height: number; heading: number }>()

  /** `heading`: the height of the day's heading, if it stands above this row; else 0. */
  note(localId: number, height: number, heading: number): void {
    this.known.set(localId, { height, heading })
  }

  readonly heightOf = (localId: number): number => this.known.get(localId)?.height ?? usualHeight

  /**
   * Returns the rows between two positions. Searches from the present window, so that a long list takes no more time.
   */
  findWindow(rows: Rows, from: number, to: number, present: RowWindow): RowWindow {
    let start = Math.min(present.start, Math.max(0, rows.length - 1))
    let below = start === present.start ? present.roomBelow : this.total(rows, start)
    while (start > 0 && below > from) below -= this.of(rows[--start])
    while (start < rows.length - 1 && below + this.of(rows[start]) <= from) below += this.of(rows[start++])
    let end = start
    for (let top = below; end < rows.length && top < to; ) top += this.of(rows[end++])
    return this.windowOf(rows, start, end, below)
  }

  /** Returns the window with about the same rows after the list has changed, so that the visible ones stay rendered. */
  keepWindow(present: RowWindow, before: Rows, rows: Rows): RowWindow {
    for (let index = present.start; index < present.end; index++) {
      const place = rows.findIndex(({ localId }) => localId === before[index]?.localId)
      if (place < 0) continue
      const first = Math.max(0, place - index + present.start)
      const start = present.start === 0 && first <= fewRows ? 0 : first
      const end = Math.min(rows.length, place + present.end - index)
      return this.windowOf(rows, start, end, this.total(rows, start))
    }
    return this.windowAround(rows, 0, fewRows)
  }

  windowAround(rows: Rows, index: number, reach: number): RowWindow {
    const start = Math.max(0, index - reach)
    return this.windowOf(rows, start, Math.min(rows.length, index + reach + 1), this.total(rows, start))
  }

  private windowOf(rows: Rows, start: number, end: number, below: number): RowWindow {
    // An estimate is enough for the space above, because no visible row depends on it.
    const roomAbove = (rows.length - end) * usualHeight
    return { start, end, roomBelow: start === 0 ? 0 : Math.max(0, Math.round(below)), roomAbove }
  }

  private total(rows: Rows, end: number): number {
    let sum = 0
    for (let index = 0; index < end; index++) sum += this.of(rows[index])
    return sum
  }

  private of(row: Rows[number] | undefined): number {
    const known = row && this.known.get(row.localId)
    return known ? known.height + known.heading : usualHeight
  }
}
