import { deviceClock } from '@/platform/calendar/device_time'
import type { HttpEngineResponse } from '@/platform/http/http_message'
import type { Preferences } from '@/platform/preferences/preferences'

const key = 'service_time'

/**
 * Knows the difference between the device's clock and that of the services, which send their time with each answer. The
 * difference is stored, because offline nothing else shows that the phone's date is wrong.
 */
export class ServiceClock {
  /**
   * `ahead`: by how many milliseconds the services' clock is ahead of the device's. `toldAt`: the time of their last
   * answer, by their own clock.
   */
  told: { readonly ahead: number; readonly toldAt: number }
  private storedAt = 0

  constructor(private readonly preferences: Pick<Preferences, 'getStrings' | 'set'>) {
    const [ahead = 0, toldAt = 0] = (preferences.getStrings(key) ?? []).map(Number)
    this.told = { ahead, toldAt }
  }

  /** `askedAt`: when the request was sent, by the device's clock. */
  hear({ headers }: Pick<HttpEngineResponse, 'headers'>, askedAt: number): void {
    const toldAt = Date.parse(headers.get('date') ?? '')
    if (Number.isNaN(toldAt)) return
    // The answer contains whole seconds, from some moment between request and answer, so it only gives a range for the
    // difference. A known difference within this range is kept, because it may be more exact. Otherwise the smallest
    // one is used, so that no time is ever in the service's future.
    const [least, most] = [toldAt - deviceClock.now(), toldAt + 1000 - askedAt]
    const isStillRight = this.told.ahead >= least && this.told.ahead <= most
    const ahead = isStillRight ? this.told.ahead : least
    const isNews = ahead !== this.told.ahead || toldAt - this.storedAt > 60_000
    this.told = { ahead, toldAt }
    if (!isNews) return
    this.storedAt = toldAt
    void this.preferences.set(key, [String(ahead), String(toldAt)])
  }
}
