import { type FocusEvent, type KeyboardEvent, useRef } from 'react'
import { rowsOf } from './use_row_window'

/** A selector for the controls inside a message. */
export const controls = 'a, button, input'

const rowOf = (target: EventTarget) =>
  target instanceof Element ? target.closest<HTMLElement>('[data-message]') : null

/**
 * Keyboard navigation for the messages: the arrow keys lead from one to the next, Enter opens a picture, plays a video,
 * or else opens the menu, and the Tab key stops only at the links and buttons of the message that has the focus.
 */
export function useMessageKeys(openMenu: (row: HTMLElement) => void) {
  const chosen = useRef<HTMLElement | null>(null)

  const choose = (row: HTMLElement | null) => {
    if (row === chosen.current) return
    for (const control of chosen.current?.querySelectorAll<HTMLElement>(controls) ?? []) control.tabIndex = -1
    for (const control of row?.querySelectorAll<HTMLElement>(controls) ?? []) control.tabIndex = 0
    chosen.current = row
  }

  return {
    onFocus: ({ target }: FocusEvent) => choose(rowOf(target)),
    onKeyDown: (event: KeyboardEvent<HTMLElement>) => {
      const { key, target, currentTarget: view } = event
      const row = rowOf(target)
      if (key === 'Tab') {
        for (const control of view.querySelectorAll<HTMLElement>(controls))
          if (rowOf(control) !== row) control.tabIndex = -1
      } else if (key === 'ArrowUp' || key === 'ArrowDown') {
        const rows = [...rowsOf(view)]
        const bottom = view.getBoundingClientRect().bottom
        const next = row
          ? rows[rows.indexOf(row) + (key === 'ArrowUp' ? -1 : 1)]
          : rows.findLast((each) => each.getBoundingClientRect().top < bottom)
        event.preventDefault()
        next?.focus()
      } else if (key === 'Enter' && target === row) {
        event.preventDefault()
        const main = row.querySelector<HTMLElement>('[data-main]')
        if (main) main.click()
        else openMenu(row)
      }
    },
  }
}
