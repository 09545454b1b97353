import { Box } from '@mui/material'
import { type MouseEvent, type ReactNode, useEffect, useRef } from 'react'
import { flushSync } from 'react-dom'
import type { VirtualizerHandle } from 'virtua'
import { isPressedByName } from '@/platform/taps/is_pressed_by_name'
import { reaction } from '@/platform/taps/pauses'
import { Virtualizer } from './virtualizer'

interface LongListProps<Item> {
  items: readonly Item[]
  keyOf: (item: Item) => string
  /** Renders an item as a row. A `memo` component renders again only when its item changes. */
  children: (item: Item, place: number) => ReactNode
  /** Scrolls with the rows, above them. Always stays mounted, so its fields keep what was typed. */
  head?: ReactNode
  /** Scrolls with the rows, below them. */
  foot?: ReactNode
  /** Between the rows, in pixels. */
  gap?: number
  maxWidth?: number
  /** The key of a row to scroll to, because it was just added, or because the user has come back from its page. */
  revealed?: string | null
}

/** In pixels. */
const margin = 16

/** Shows any number of items that are all loaded. Fills its container and scrolls: `<AppScaffold fixed>`. */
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
  // biome-ignore lint/correctness/useExhaustiveDependencies: scrolls to each row only once, even if it moves later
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
 * Makes a change that moves the row of the tapped button, and scrolls by the same distance. So the button stays under
 * the finger, and the user can tap again to move the row further.
 */
export function moveUnderThumb(tap: MouseEvent<HTMLElement>, move: () => void): void {
  const { currentTarget: button, nativeEvent } = tap
  const scroller = button.closest('[data-long-list]')
  const place = button.getBoundingClientRect()
  const follow = () =>
    scroller?.scrollBy({ top: button.getBoundingClientRect().top - place.top, behavior: 'instant' })
  flushSync(move)
  follow()
  // Rows of other heights reach their final position only with the next frame.
  requestAnimationFrame(() => requestAnimationFrame(follow))
  // Helps only with taps: not with clicks of keyboards and screen readers, nor with those that `pressAgainAt` itself
  // makes.
  if (!isPressedByName(nativeEvent)) pressAgainAt(place, button)
}

/** At its ends, the list cannot scroll along. So for a moment, taps at the button's old place still press it. */
function pressAgainAt(place: DOMRect, button: HTMLElement): void {
  const ending = new AbortController()
  const end = () => ending.abort()
  let timer = setTimeout(end, reaction)
  const press = (tap: globalThis.MouseEvent) => {
    const { clientX: x, clientY: y, target } = tap
    if (isPressedByName(tap)) return
    const isThere = x >= place.left && x <= place.right && y >= place.top && y <= place.bottom
    if (!isThere || (target instanceof Node && button.contains(target))) return end()
    tap.preventDefault()
    tap.stopPropagation()
    clearTimeout(timer)
    timer = setTimeout(end, reaction)
    button.click()
  }
  addEventListener('click', press, { capture: true, signal: ending.signal })
}
