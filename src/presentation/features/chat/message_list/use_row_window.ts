import { type RefObject, useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import { RowHeights, type RowWindow } from './row_window'

type Messages = readonly PrivateMessageViewModel[]

/** In pixels. This much is rendered beyond the visible area, for scrolling that is faster than rendering. */
const margin = 900
/** In pixels. Once less than this is left on a side, a few more rows are rendered. */
const leastMargin = 800
/** In pixels. Each new message adds a row. Once more than this is rendered on a side, distant rows are removed. */
const mostMargin = 4 * margin
const beginning: RowWindow = { start: 0, end: 0, roomBelow: 0, roomAbove: 0 }

/** Virtualizes the list: only the visible rows and some around them are rendered. */
export function useRowWindow(messages: Messages, scroller: RefObject<HTMLElement | null>) {
  const [heights] = useState(() => new RowHeights())
  const [shown, setShown] = useState(() => ({
    messages,
    window: heights.keepWindow(beginning, [], messages),
  }))
  let { window } = shown
  if (shown.messages !== messages) {
    window = heights.keepWindow(window, shown.messages, messages)
    setShown({ messages, window })
  }
  const latest = useRef({ messages, window })
  latest.current = { messages, window }

  const show = useCallback((next: RowWindow) => {
    const { window: present, messages: all } = latest.current
    if (next.start !== present.start || next.end !== present.end) setShown({ messages: all, window: next })
  }, [])

  const find = useCallback(
    (beyond: number): RowWindow | null => {
      const view = scroller.current
      if (!view) return null
      for (const row of rowsOf(view)) heights.note(idOf(row), row.offsetHeight, headingAbove(row))
      const offset = -view.scrollTop
      const { window: present, messages: all } = latest.current
      return heights.findWindow(all, offset - beyond, offset + view.clientHeight + beyond, present)
    },
    [heights, scroller],
  )

  /** Adapts the rendered rows to the scroll position. To be called whenever other rows may have become visible. */
  const follow = useCallback(() => {
    const { current: view } = scroller
    const { window: present, messages: all } = latest.current
    const [first, last] = view ? endsOf(view) : []
    if (view && first && last) {
      const { top, bottom } = view.getBoundingClientRect()
      const above = top - first.getBoundingClientRect().top
      const below = last.getBoundingClientRect().bottom - bottom
      const isFullAbove = present.end === all.length || above > leastMargin
      const isFullBelow = present.start === 0 || below > leastMargin
      if (isFullAbove && isFullBelow && Math.max(above, below) < mostMargin) return
    }
    const next = find(margin)
    if (next) show(next)
  }, [find, scroller, show])

  /** Renders a row and its neighbours at once, wherever they are in the list. */
  const reach = useCallback(
    (index: number) => flushSync(() => show(heights.windowAround(latest.current.messages, index, 10))),
    [heights, show],
  )

  // biome-ignore lint/correctness/useExhaustiveDependencies: after a change of the messages, there may be room for more
  useLayoutEffect(() => {
    const { start, end } = latest.current.window
    const inSight = find(0)
    if (inSight && (inSight.start < start || inSight.end > end)) show(inSight)
  }, [find, show, messages])

  // The rows around the visible ones are rendered later, so that the visible ones appear sooner.
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs again after a change of the messages
  useEffect(() => {
    const waiting = setTimeout(follow)
    return () => clearTimeout(waiting)
  }, [follow, messages])

  return { window, follow, reach, heightOf: heights.heightOf }
}

/** Returns the height of the heading above a row, else 0. Uses layout positions, which animations do not change. */
function headingAbove(row: HTMLElement): number {
  const day = headingOf(row)?.parentElement
  return day ? row.offsetTop - day.offsetTop : 0
}

const endsOf = (view: HTMLElement) => {
  const rows = view.getElementsByTagName('article')
  return [rows[0], rows[rows.length - 1]]
}
export const rowsOf = (view: HTMLElement): NodeListOf<HTMLElement> => view.querySelectorAll('[data-message]')
export const idOf = (row: HTMLElement): number => Number(row.dataset.message)
/** Returns the heading of the day if the row is the first one below it; else null. */
export const headingOf = (row: HTMLElement): Element | null =>
  row.previousElementSibling?.matches('.day') ? row.previousElementSibling : null
