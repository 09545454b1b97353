import { useEffect } from 'react'
import { useIsInFront } from '@/platform/navigation/use_is_in_front'

/** Keeps the screen on while the view's page can be seen. The browser lets go whenever the page is hidden. */
export function useScreenAwake(isNeeded: boolean): void {
  const isInFront = useIsInFront()
  useEffect(() => {
    if (!isNeeded || !isInFront || !('wakeLock' in navigator)) return
    // A low battery can refuse it. The page works all the same.
    const lock = navigator.wakeLock.request('screen').catch(() => null)
    return () => void lock.then((held) => held?.release())
  }, [isNeeded, isInFront])
}
