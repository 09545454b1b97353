import { useEffect, useState } from 'react'
import { SecureTimeService } from '@/application/device/secure_time_service'
import { useService } from '@/platform/service_locator/use_service'

/** The time for deadlines, told anew each second while something depends on it. */
export function useNow(isTicking: boolean): number {
  const time = useService(SecureTimeService)
  const [now, setNow] = useState(() => time.now())
  useEffect(() => {
    if (!isTicking) return
    const timer = setInterval(() => setNow(time.now()), 1000)
    return () => clearInterval(timer)
  }, [time, isTicking])
  return now
}
