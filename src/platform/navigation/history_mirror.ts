import { noteBackKey } from '../taps/cover_finger'
import type { AppNavigator } from './navigator'

const depthOf = (state: unknown): number =>
  typeof state === 'object' && state !== null && 'depth' in state && typeof state.depth === 'number'
    ? state.depth
    : 0

/**
 * Gives every open route an entry in the browser's history, so that the phone's back key closes exactly one.
 * Moving in the history takes time, and the stack may change meanwhile: one movement at a time is under way,
 * and when it arrives the two are compared again.
 */
export function mirrorHistory(navigator: AppNavigator, page: Window = window): () => void {
  let moving = false

  const align = () => {
    if (moving) return
    const wanted = navigator.openRoutes.length
    let present = depthOf(page.history.state)
    if (present > wanted) {
      moving = true
      page.history.go(wanted - present)
      return
    }
    while (present < wanted) page.history.pushState({ depth: ++present }, '')
  }

  const arrived = (event: PopStateEvent) => {
    if (moving) {
      moving = false
    } else {
      noteBackKey()
      for (let left = navigator.openRoutes.length - depthOf(event.state); left > 0; left--) {
        if (!navigator.back()) break
      }
    }
    align()
  }

  page.addEventListener('popstate', arrived)
  const subscription = navigator.routes$.subscribe(align)
  return () => {
    page.removeEventListener('popstate', arrived)
    subscription.unsubscribe()
  }
}
