import { interval } from 'rxjs'
import { deviceTime } from '@/platform/calendar/device_time'
import { useLatest } from '@/platform/streams/use_latest'

const minutes = interval(60_000)

/** The time at which today has begun: for what says "yesterday", also when the page stays open over night. */
export function useToday(): number {
  return useLatest(minutes, () => deviceTime().setHours(0, 0, 0, 0))
}
