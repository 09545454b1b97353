import { useEffect, useState } from 'react'
import { deviceClock } from '@/platform/calendar/device_time'

/** Returns the present time, for deadlines. Updates it every second while `isTicking`. */
export function useNow(isTicking: boolean): number {
  const [now, setNow] = useState(deviceClock.now)
  useEffect(() => {
    if (!isTicking) return
    const timer = setInterval(() => setNow(deviceClock.now()), 1000)
    return () => clearInterval(timer)
  }, [isTicking])
  return now
}
