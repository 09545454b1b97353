import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { ManualLifecycle } from '@/platform/lifecycle/manual_lifecycle'
import { MemorySecureStorage } from '@/platform/secure_storage/memory_secure_storage'
import { SecureTimeServiceImpl } from './secure_time_service_impl'

const key = 'security.secure_time_high_water_mark'
const start = 1_700_000_000_000
const hour = 3_600_000

const storage = new MemorySecureStorage()
const clock = { elapsedMilliseconds: 0 }
let lifecycle: ManualLifecycle
const onTimedSave = vi.fn()

async function open(): Promise<SecureTimeServiceImpl> {
  lifecycle = new ManualLifecycle()
  clock.elapsedMilliseconds = 500
  const time = new SecureTimeServiceImpl(storage, clock, lifecycle, onTimedSave)
  await time.init()
  return time
}

beforeEach(async () => {
  vi.useFakeTimers({ now: start })
  onTimedSave.mockClear()
  await storage.delete(key)
})
afterEach(() => vi.useRealTimers())

describe('SecureTimeServiceImpl', () => {
  it.each([
    { stored: null, now: start },
    { stored: String(start + hour), now: start + hour },
    { stored: String(start - hour), now: start },
    { stored: 'soon', now: start },
  ])('with the stored mark $stored, starts at $now', async ({ stored, now }) => {
    if (stored) await storage.write(key, stored)
    const time = await open()
    expect(time.now()).toBe(now)
    clock.elapsedMilliseconds += 70
    expect(time.now()).toBe(now + 70)
  })

  it('follows only the monotonic clock while it runs, and never goes back', async () => {
    const time = await open()
    clock.elapsedMilliseconds += 100
    vi.setSystemTime(start - hour)
    expect(time.now()).toBe(start + 100)
    clock.elapsedMilliseconds -= 50
    expect(time.now()).toBe(start + 100)
  })

  it("catches up with the device's clock when the user returns, but not if that was set back", async () => {
    const time = await open()
    vi.setSystemTime(start + hour)
    lifecycle.setVisible(false)
    expect(time.now()).toBe(start)
    lifecycle.setVisible(true)
    expect(time.now()).toBe(start + hour)
    vi.setSystemTime(start)
    lifecycle.setVisible(false)
    lifecycle.setVisible(true)
    clock.elapsedMilliseconds += 5
    expect(time.now()).toBe(start + hour + 5)
  })

  it('stores the mark when the application is hidden and every three to five minutes', async () => {
    const time = await open()
    clock.elapsedMilliseconds += 10
    lifecycle.setVisible(false)
    await vi.advanceTimersByTimeAsync(0)
    expect(await storage.read(key)).toBe(String(start + 10))
    expect(onTimedSave).not.toHaveBeenCalled()

    clock.elapsedMilliseconds += hour
    await vi.advanceTimersByTimeAsync(179_999)
    expect(onTimedSave).not.toHaveBeenCalled()
    await vi.advanceTimersByTimeAsync(120_001)
    expect(onTimedSave).toHaveBeenCalledOnce()
    expect(await storage.read(key)).toBe(String(time.now()))
    await vi.advanceTimersByTimeAsync(300_000)
    expect(onTimedSave.mock.calls.length).toBeGreaterThan(1)
  })
})
