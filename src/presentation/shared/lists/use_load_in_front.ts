import { useEffect } from 'react'
import { useIsInFront } from '@/platform/navigation/use_is_in_front'

/** Loads when the page opens, and anew when its user comes back to it: things may have changed meanwhile. */
export function useLoadInFront(load: () => Promise<void>): void {
  const isInFront = useIsInFront()
  useEffect(() => {
    if (isInFront) void load()
  }, [isInFront, load])
}
