import { Box } from '@mui/material'
import { type ReactNode, useEffect, useRef } from 'react'
import { flushSync } from 'react-dom'
import type { VirtualizerHandle } from 'virtua'
import { Virtualizer } from './virtualizer'

interface LongListProps<Item> {
  items: readonly Item[]
  keyOf: (item: Item) => string
  /** A row, which renders again only when its item does if it is a `memo`. */
  children: (item: Item, place: number) => ReactNode
  /** Scrolls with the rows, above them; its fields keep what was typed. */
  head?: ReactNode
  /** Scrolls with the rows, below them. */
  foot?: ReactNode
  /** Between the rows, in pixels. */
  gap?: number
  maxWidth?: number
  /** The key of a row that is to be in sight: one that was just added, or from which the user has come back. */
  revealed?: string | null
}

/** In pixels. */
const margin = 16

/** Any number of rows that are there already. Fills its place and scrolls by itself: `<AppScaffold fixed>`. */
export function LongList<Item>({
  items,
  keyOf,
  children,
  head,
  foot,
  gap = 0,
  maxWidth = 900,
  revealed = null,
}: LongListProps<Item>) {
  const around = useRef<HTMLDivElement>(null)
  const list = useRef<VirtualizerHandle>(null)
  const rows = [
    { key: 'head', build: () => head },
    ...items.map((item, place) => ({ key: `row ${keyOf(item)}`, build: () => children(item, place) })),
    { key: 'foot', build: () => foot },
  ]
  const revealedAt = revealed === null ? -1 : rows.findIndex(({ key }) => key === `row ${revealed}`)
  const place = useRef(revealedAt)
  place.current = revealedAt
  const isThere = revealedAt >= 0
  // biome-ignore lint/correctness/useExhaustiveDependencies: each row is shown once, and may move afterwards
  useEffect(() => {
    if (isThere) list.current?.scrollToIndex(place.current, { align: 'center' })
  }, [revealed, isThere])
  return (
    <Box ref={around} data-long-list sx={{ height: '100%', overflow: 'auto', overflowAnchor: 'none' }}>
      <Box sx={{ maxWidth, marginInline: 'auto', padding: `${margin}px` }}>
        <Virtualizer
          ref={list}
          data={rows}
          scrollRef={around}
          startMargin={margin}
          bufferSize={700}
          keepMounted={[0]}
        >
          {({ key, build }) => (
            <div key={key} style={{ paddingBottom: gap }}>
              {build()}
            </div>
          )}
        </Virtualizer>
      </Box>
    </Box>
  )
}

/**
 * Makes a change that moves the element's row, and scrolls along with it: whoever moves a row by several places taps
 * the same spot again.
 */
export function moveUnderThumb(element: Element, move: () => void): void {
  const scroller = element.closest('[data-long-list]')
  const { top } = element.getBoundingClientRect()
  const follow = () =>
    scroller?.scrollBy({ top: element.getBoundingClientRect().top - top, behavior: 'instant' })
  flushSync(move)
  follow()
  // Rows of other heights find their places with the next frame.
  requestAnimationFrame(() => requestAnimationFrame(follow))
}
