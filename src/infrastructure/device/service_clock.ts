import { deviceClock } from '@/platform/calendar/device_time'
import type { HttpEngineResponse } from '@/platform/http/http_message'
import type { Preferences } from '@/platform/preferences/preferences'

const key = 'service_time'

/**
 * How the device's clock stands to that of the services, which say in each answer what time it is. Known across starts:
 * where there is no network, nobody else knows that the phone's date is wrong.
 */
export class ServiceClock {
  /** By so many milliseconds the services are ahead; `toldAt` is when they said so, by their clock. */
  told: { readonly ahead: number; readonly toldAt: number }
  private storedAt = 0

  constructor(private readonly preferences: Pick<Preferences, 'getStrings' | 'set'>) {
    const [ahead = 0, toldAt = 0] = (preferences.getStrings(key) ?? []).map(Number)
    this.told = { ahead, toldAt }
  }

  /** `askedAt` is by the device's clock. */
  hear({ headers }: Pick<HttpEngineResponse, 'headers'>, askedAt: number): void {
    const toldAt = Date.parse(headers.get('date') ?? '')
    if (Number.isNaN(toldAt)) return
    // Whole seconds, from some moment between question and answer: what was known before may be more exact. Otherwise the
    // least counts, as nothing may come from the service's future.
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
