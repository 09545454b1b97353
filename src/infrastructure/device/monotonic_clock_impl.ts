import { MonotonicClock } from '@/domain/device/monotonic_clock'

/** Counts from the opening of the page. It may stand still while the phone sleeps. */
export class MonotonicClockImpl extends MonotonicClock {
  get elapsedMilliseconds(): number {
    return Math.floor(performance.now())
  }
}
