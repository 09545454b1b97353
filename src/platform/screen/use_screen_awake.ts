import { useEffect } from 'react'
import { useIsInFront } from '@/platform/navigation/use_is_in_front'

/**
 * Keeps the screen on while `isNeeded` is true and the user can see the view's page. The browser ends the lock when the
 * page is hidden.
 */
export function useScreenAwake(isNeeded: boolean): void {
  const isInFront = useIsInFront()
  useEffect(() => {
    if (!isNeeded || !isInFront || !('wakeLock' in navigator)) return
    // The browser can refuse the lock if the battery is low. The page works without it.
    const lock = navigator.wakeLock.request('screen').catch(() => null)
    return () => void lock.then((held) => held?.release())
  }, [isNeeded, isInFront])
}
