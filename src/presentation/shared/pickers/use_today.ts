import { interval } from 'rxjs'
import { deviceTime } from '@/platform/calendar/device_time'
import { useLatest } from '@/platform/streams/use_latest'

const minutes = interval(60_000)

/** Returns when today began, for texts such as "yesterday". Updates the view if it stays open overnight. */
export function useToday(): number {
  return useLatest(minutes, () => deviceTime().setHours(0, 0, 0, 0))
}
