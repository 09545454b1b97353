import { type FocusEvent, type KeyboardEvent, type RefObject, useEffect, useRef, useState } from 'react'
import type { VirtualizerHandle } from 'virtua'

const steps: Readonly<Record<string, number>> = { ArrowDown: 1, ArrowUp: -1, Home: -Infinity, End: Infinity }

/** Returns the id of the peer in whose row this element is; null outside of all rows. */
export function peerIdOf(target: EventTarget): string | null {
  const row = target instanceof Element ? target.closest<HTMLElement>('[data-peer]') : null
  return row?.dataset.peer ?? null
}

/**
 * Keyboard navigation for a virtualized list: the Tab key stops at one row, and the arrow keys lead to the others. Each
 * row names its chat in the attribute `data-peer`. The rows in `mounted` must stay rendered wherever the list is
 * scrolled, because they have the focus, or are about to get it.
 */
export function useRowKeys(peerIds: readonly string[], list: RefObject<VirtualizerHandle | null>) {
  const [focused, setFocused] = useState<string | null>(null)
  const [wanted, setWanted] = useState<string | null>(null)
  const rows = useRef<HTMLDivElement>(null)
  const placeOf = (peerId: string | null) => Math.max(0, peerId === null ? 0 : peerIds.indexOf(peerId))
  useEffect(() => {
    if (wanted === null) return
    let frame = 0
    const focus = () => {
      const row = rows.current?.querySelector<HTMLElement>(`[data-peer="${wanted}"]`)
      row?.focus({ preventScroll: true })
      // A new row is hidden until it has been measured, and cannot take the focus before.
      if (row && row !== document.activeElement) frame = requestAnimationFrame(focus)
    }
    focus()
    return () => cancelAnimationFrame(frame)
  }, [wanted])
  const tabStop = placeOf(wanted ?? focused)
  return {
    rows,
    tabStop,
    mounted: [tabStop, placeOf(focused)],
    onFocus: ({ target }: FocusEvent) => {
      setFocused(peerIdOf(target))
      setWanted(null)
    },
    onKeyDown: (event: KeyboardEvent) => {
      const step = steps[event.key]
      if (step === undefined) return
      event.preventDefault()
      const next = Math.min(peerIds.length - 1, Math.max(0, tabStop + step))
      setWanted(peerIds[next] ?? null)
      list.current?.scrollToIndex(next, { align: 'nearest' })
    },
  }
}
