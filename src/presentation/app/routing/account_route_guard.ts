import type { Observable } from 'rxjs'
import { afterNextFrame } from '@/platform/navigation/after_next_frame'
import type { AppNavigator } from '@/platform/navigation/navigator'

interface AccountRouteGuardOptions {
  navigator: AppNavigator
  initialUserId: string | null
  /** The current account's id, without repeats. */
  userIds: Observable<string | null>
  /** Takes messages of the old account off the screen. */
  onReset: () => void
  onRoutesReady: (userId: string | null) => void
}

/**
 * When another account becomes current, closes every page of the old one, so that only the new home remains.
 * Returns the way to end it.
 */
export function guardAccountRoutes(options: AccountRouteGuardOptions): () => void {
  let current = options.initialUserId
  let ended = false
  afterNextFrame(() => {
    if (!ended && current === options.initialUserId) options.onRoutesReady(current)
  })
  const subscription = options.userIds.subscribe((userId) => {
    if (userId === current) return
    current = userId
    afterNextFrame(() => {
      // Of several changes within one frame only the last one acts.
      if (ended || current !== userId) return
      options.onReset()
      options.navigator.popToFirst()
      options.onRoutesReady(userId)
    })
  })
  return () => {
    ended = true
    subscription.unsubscribe()
  }
}
