import { noteBackKey } from '../taps/cover_finger'
import type { AppNavigator } from './navigator'

const depthOf = (state: unknown): number =>
  typeof state === 'object' && state !== null && 'depth' in state && typeof state.depth === 'number'
    ? state.depth
    : 0

/** Keys that browsers do not count as a user interaction. */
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
 * Keeps one entry in the browser's history for every open route, so that the phone's back key closes exactly one route.
 * Moving in the history is asynchronous, and routes may open or close meanwhile. So only one movement runs at a time,
 * and after it the history is compared with the open routes again.
 *
 * If a page adds an entry after a "back" without a user interaction in between, browsers skip all of the page's
 * entries, and the next "back" leaves the application. Until the next interaction, routes therefore use entries that
 * are still ahead in the history, or get none.
 */
export function mirrorHistory(navigator: AppNavigator, page: Window = window): () => void {
  let moving = false
  let present = depthOf(page.history.state)
  /** The depth of the last entry that is known to exist in the history. */
  let deepest = present
  // After a reload, the history has entries already. The page may not add more until the user touches it.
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
  // The page that opens next replaces all entries that are ahead in the history.
  page.addEventListener('pagehide', () => (deepest = present), options)
  const subscription = navigator.routes$.subscribe(align)
  return () => {
    ending.abort()
    subscription.unsubscribe()
  }
}
