import { afterEach, expect, it, vi } from 'vitest'
import { deviceClock } from '@/platform/calendar/device_time'
import { MemoryPreferences } from '@/platform/preferences/memory_preferences'
import { ServiceClock } from './service_clock'

afterEach(() => vi.useRealTimers())

const day = 86_400_000
const noon = Date.UTC(2025, 2, 3, 12)
const told = (time: number) => ({ headers: new Headers({ date: new Date(time).toUTCString() }) })

it("knows how wrong the device's date is, even after a restart or a slow answer", () => {
  const preferences = new MemoryPreferences()
  const clock = new ServiceClock(preferences)
  vi.setSystemTime(noon - 2 * day)
  clock.hear(told(noon), deviceClock.now())
  expect(clock.told).toEqual({ ahead: 2 * day, toldAt: noon })

  vi.setSystemTime(noon - 2 * day + 600_000)
  clock.hear(told(noon + 300_000), noon - 2 * day + 290_000)
  expect(clock.told).toEqual({ ahead: 2 * day, toldAt: noon + 300_000 })
  expect(new ServiceClock(preferences).told).toEqual(clock.told)

  vi.setSystemTime(noon + 900_000)
  clock.hear(told(noon + 900_000), deviceClock.now())
  expect(new ServiceClock(preferences).told.ahead).toBeLessThanOrEqual(1000)
})
