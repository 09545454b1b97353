import { useEffect, useRef } from 'react'
import { useIsInFront } from '@/platform/navigation/use_is_in_front'

interface Rechecks {
  /** In milliseconds: the pause before each check. A function is called for each pause. */
  every: number | (() => number)
  /** How many checks are made in a row. Counts anew when the user comes back to the page. */
  most: number
}

/**
 * Checks again and again whether something has happened elsewhere, such as a payment, but only while the user can see
 * the page. Checks at once when they come back to it. `check` is null while there is nothing to wait for.
 */
export function useRechecks(check: (() => Promise<unknown>) | null, { every, most }: Rechecks): void {
  const isInFront = useIsInFront()
  const latest = useRef({ check, every, most })
  latest.current = { check, every, most }
  const hasBeenAway = useRef(false)
  const isWaiting = check !== null
  useEffect(() => {
    if (!isInFront) hasBeenAway.current = true
    if (!isInFront || !isWaiting) return
    let timer: ReturnType<typeof setTimeout> | undefined
    let isOver = false
    let looks = 0
    const plan = () => {
      const { every, most } = latest.current
      if (!isOver && looks < most) timer = setTimeout(look, typeof every === 'number' ? every : every())
    }
    const look = async () => {
      looks++
      await latest.current.check?.()
      plan()
    }
    if (hasBeenAway.current) void look()
    else plan()
    hasBeenAway.current = false
    return () => {
      isOver = true
      clearTimeout(timer)
    }
  }, [isInFront, isWaiting])
}
