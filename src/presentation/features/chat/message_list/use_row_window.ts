import { type RefObject, useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import { RowHeights, type RowWindow } from './row_window'

type Messages = readonly PrivateMessageViewModel[]

/** In pixels: so much exists beyond what is in sight, for fingers that are faster than the processor. */
const margin = 900
/** Once so little of it is left, a few more rows are made at a time. */
const leastMargin = 800
/** Each message that comes adds a row. Beyond this much, those that are far away go. */
const mostMargin = 4 * margin
const beginning: RowWindow = { start: 0, end: 0, roomBelow: 0, roomAbove: 0 }

/** Keeps those rows of the list alive that are in sight, and some around them. */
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

  /** To be called whenever something else may have come into sight. */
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

  /** Makes a row exist at once, wherever it is. */
  const reach = useCallback(
    (index: number) => flushSync(() => show(heights.windowAround(latest.current.messages, index, 10))),
    [heights, show],
  )

  // biome-ignore lint/correctness/useExhaustiveDependencies: other messages can leave room for more of them
  useLayoutEffect(() => {
    const { start, end } = latest.current.window
    const inSight = find(0)
    if (inSight && (inSight.start < start || inSight.end > end)) show(inSight)
  }, [find, show, messages])

  // What is not in sight yet must not hold up what is.
  // biome-ignore lint/correctness/useExhaustiveDependencies: as above
  useEffect(() => {
    const waiting = setTimeout(follow)
    return () => clearTimeout(waiting)
  }, [follow, messages])

  return { window, follow, reach, heightOf: heights.heightOf }
}

/** How much a day's first row has above it. By places in the layout: rows and their days can be on the move. */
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
/** The day's heading, for its first row in the list. */
export const headingOf = (row: HTMLElement): Element | null =>
  row.previousElementSibling?.matches('.day') ? row.previousElementSibling : null
