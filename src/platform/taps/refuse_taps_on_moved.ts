import { reach, reaction } from './refuse_blind_taps'

/** What has moved on the page from one picture to the next, as the browser tells it. */
interface LayoutShift extends PerformanceEntry {
  /** Somebody has just pressed something, and sees what comes of it. */
  readonly hadRecentInput: boolean
  /** The first of them; what follows in the same place has moved along. */
  readonly sources: readonly {
    readonly node: Node | null
    readonly previousRect: DOMRectReadOnly
    readonly currentRect: DOMRectReadOnly
  }[]
}

const isShift = (entry: PerformanceEntry): entry is LayoutShift => entry.entryType === 'layout-shift'

/**
 * A tap right after rows have moved by themselves was meant for the one that had stood there: it does nothing. Returns
 * the way to end this.
 */
export function refuseTapsOnMoved(): () => void {
  let shifts: readonly LayoutShift[] = []
  const keep = (entries: PerformanceEntryList) => {
    const since = performance.now() - reaction
    const found = entries.filter(isShift).filter(({ hadRecentInput }) => !hadRecentInput)
    shifts = [...shifts, ...found].filter(({ startTime }) => startTime > since)
  }
  const observer = new PerformanceObserver((list) => keep(list.getEntries()))
  observer.observe({ type: 'layout-shift' })
  const hear = (event: MouseEvent) => {
    const { target, detail, clientY } = event
    if (detail === 0 || !(target instanceof Node)) return
    keep(observer.takeRecords())
    const hasMoved = shifts
      .flatMap(({ sources }) => sources)
      .some(({ node, previousRect, currentRect }) => {
        const [from, to] = [previousRect.top, currentRect.top]
        // Less leaves the same control under the finger.
        const isFar = Math.abs(to - from) > reach
        return isFar && clientY >= Math.min(from, to) && node?.parentNode?.contains(target)
      })
    if (!hasMoved) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }
  addEventListener('click', hear, true)
  return () => {
    observer.disconnect()
    removeEventListener('click', hear, true)
  }
}
