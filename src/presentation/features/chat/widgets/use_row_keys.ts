import { type FocusEvent, type KeyboardEvent, type RefObject, useEffect, useRef, useState } from 'react'
import type { VirtualizerHandle } from 'virtua'

const steps: Readonly<Record<string, number>> = { ArrowDown: 1, ArrowUp: -1, Home: -Infinity, End: Infinity }

/**
 * One stop of the Tab key in a long list, from which the arrow keys lead to the other rows. Each row has the
 * attribute `data-peer`; the one at `index` has to stay mounted, or the focus would go with it.
 */
export function useRowKeys(peerIds: readonly string[], list: RefObject<VirtualizerHandle | null>) {
  const [current, setCurrent] = useState<string | null>(null)
  const rows = useRef<HTMLDivElement>(null)
  const isMoving = useRef(false)
  const index = Math.max(0, current === null ? 0 : peerIds.indexOf(current))
  useEffect(() => {
    if (!isMoving.current) return
    isMoving.current = false
    const row = rows.current?.querySelector<HTMLElement>(`[data-peer="${current}"]`)
    row?.focus({ preventScroll: true })
  }, [current])
  return {
    index,
    rows,
    onFocus: ({ target }: FocusEvent) => {
      const row = target.closest<HTMLElement>('[data-peer]')
      if (row) setCurrent(row.dataset.peer ?? null)
    },
    onKeyDown: (event: KeyboardEvent) => {
      const step = steps[event.key]
      if (step === undefined) return
      event.preventDefault()
      const next = Math.min(peerIds.length - 1, Math.max(0, index + step))
      isMoving.current = true
      setCurrent(peerIds[next] ?? null)
      list.current?.scrollToIndex(next, { align: 'nearest' })
    },
  }
}
