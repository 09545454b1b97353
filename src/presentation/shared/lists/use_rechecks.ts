import { useEffect, useRef } from 'react'
import { useIsInFront } from '@/platform/navigation/use_is_in_front'

interface Rechecks {
  /** In milliseconds, from the end of one look to the next. */
  every: number
  /** After so many looks in a row it stops; coming back to the page begins anew. */
  most?: number
}

/**
 * Looks again and again whether something has happened elsewhere, a payment, say, but only while the user can see the
 * page, and at once when they come back to it. `check` is null while there is nothing to wait for.
 */
export function useRechecks(
  check: (() => Promise<unknown>) | null,
  { every, most = Infinity }: Rechecks,
): void {
  const isInFront = useIsInFront()
  const latest = useRef(check)
  latest.current = check
  const hasBeenAway = useRef(false)
  const isWaiting = check !== null
  useEffect(() => {
    if (!isInFront) hasBeenAway.current = true
    if (!isInFront || !isWaiting) return
    let timer: ReturnType<typeof setTimeout> | undefined
    let isOver = false
    let looks = 0
    const look = async () => {
      looks++
      await latest.current?.()
      if (!isOver && looks < most) timer = setTimeout(look, every)
    }
    if (hasBeenAway.current) void look()
    else timer = setTimeout(look, every)
    hasBeenAway.current = false
    return () => {
      isOver = true
      clearTimeout(timer)
    }
  }, [isInFront, isWaiting, every, most])
}
