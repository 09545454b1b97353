import { useEffect, useState } from 'react'
import { deviceClock } from '@/platform/calendar/device_time'

/** The time for deadlines, told anew each second while something depends on it. */
export function useNow(isTicking: boolean): number {
  const [now, setNow] = useState(deviceClock.now)
  useEffect(() => {
    if (!isTicking) return
    const timer = setInterval(() => setNow(deviceClock.now()), 1000)
    return () => clearInterval(timer)
  }, [isTicking])
  return now
}
