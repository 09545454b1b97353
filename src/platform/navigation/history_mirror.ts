import { noteBackKey } from '../taps/cover_finger'
import type { AppNavigator } from './navigator'

const depthOf = (state: unknown): number =>
  typeof state === 'object' && state !== null && 'depth' in state && typeof state.depth === 'number'
    ? state.depth
    : 0

/** Keys that browsers do not take for a touch. */
const silentKeys = [
  'Alt',
  'AltGraph',
  'CapsLock',
  'Control',
  'Escape',
  'Fn',
  'Meta',
  'NumLock',
  'ScrollLock',
  'Shift',
]

/**
 * Gives every open route an entry in the browser's history, so that the phone's back key closes exactly one.
 * Moving in the history takes time, and the stack may change meanwhile: one movement at a time is under way,
 * and when it arrives the two are compared again.
 *
 * Where a page adds an entry after a "back" before anybody has touched it, browsers pass over all that it has, and the
 * next "back" leaves the application. Until the next touch, routes therefore get the entries that lie ahead, or none.
 */
export function mirrorHistory(navigator: AppNavigator, page: Window = window): () => void {
  let moving = false
  let present = depthOf(page.history.state)
  /** Up to here entries are known to lie ahead. */
  let deepest = present
  // A page that starts anew among entries of its own stands there untouched.
  let mayAdd = present === 0

  const align = () => {
    if (moving) return
    const open = navigator.openRoutes.length
    const wanted = mayAdd ? open : Math.min(open, deepest)
    if (present > wanted || (present < wanted && !mayAdd)) {
      moving = true
      page.history.go(wanted - present)
      return
    }
    while (present < wanted) {
      page.history.pushState({ depth: ++present }, '')
      deepest = present
    }
  }

  const arrived = (event: PopStateEvent) => {
    const before = present
    present = depthOf(event.state)
    if (moving) {
      moving = false
    } else {
      mayAdd = false
      noteBackKey()
      for (let left = before - present; left > 0; left--) {
        if (!navigator.back()) break
      }
    }
    align()
  }

  const touched = (event: Event) => {
    if (mayAdd || (event instanceof KeyboardEvent && silentKeys.includes(event.key))) return
    mayAdd = true
    align()
  }

  const ending = new AbortController()
  const options = { capture: true, signal: ending.signal }
  page.addEventListener('popstate', arrived, options)
  for (const touch of ['pointerup', 'keydown', 'click']) page.addEventListener(touch, touched, options)
  // What lay ahead makes room for the page that comes.
  page.addEventListener('pagehide', () => (deepest = present), options)
  const subscription = navigator.routes$.subscribe(align)
  return () => {
    ending.abort()
    subscription.unsubscribe()
  }
}
