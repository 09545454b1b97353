import { SecureTimeService } from '@/application/device/secure_time_service'
import type { MonotonicClock } from '@/domain/device/monotonic_clock'
import { deviceTime } from '@/platform/calendar/device_time'
import type { AppLifecycle } from '@/platform/lifecycle/app_lifecycle'
import type { SecureStorage } from '@/platform/secure_storage/secure_storage'

const markKey = 'security.secure_time_high_water_mark'

/**
 * Takes the device's time at the start and then follows the monotonic clock. The largest time ever given is
 * stored, so that a later start does not fall behind it.
 */
export class SecureTimeServiceImpl extends SecureTimeService {
  private anchor: { time: number; elapsed: number } | undefined
  private highWaterMark = 0
  private initialising: Promise<void> | undefined
  private saving: Promise<void> | undefined
  private saveTimer: ReturnType<typeof setTimeout> | undefined

  /** `onTimedSave` runs with every save that the time itself brings about, each three to five minutes. */
  constructor(
    private readonly storage: SecureStorage,
    private readonly clock: MonotonicClock,
    private readonly lifecycle: AppLifecycle,
    private readonly onTimedSave: () => void,
  ) {
    super()
  }

  /** Awaited before anything that asks for the time is made. */
  init(): Promise<void> {
    this.initialising ??= this.initialise()
    return this.initialising
  }

  now(): number {
    if (!this.anchor) return deviceTime().getTime()
    const time = this.anchor.time + this.clock.elapsedMilliseconds - this.anchor.elapsed
    this.highWaterMark = Math.max(this.highWaterMark, time)
    return this.highWaterMark
  }

  private async initialise(): Promise<void> {
    // Without a readable mark this run starts from the device's time, as the first one did.
    const stored = await this.storage.read(markKey).catch(() => null)
    if (stored && /^\d+$/.test(stored)) this.highWaterMark = Number(stored)
    this.followDeviceTime()
    this.lifecycle.hidden$.subscribe(() => this.save())
    this.lifecycle.resumed$.subscribe(() => this.followDeviceTime())
    this.scheduleSave()
  }

  /** The monotonic clock may have stood still while the phone slept; the device's time then is ahead. */
  private followDeviceTime(): void {
    const time = Math.max(this.anchor ? this.now() : this.highWaterMark, deviceTime().getTime())
    this.anchor = { time, elapsed: this.clock.elapsedMilliseconds }
  }

  private save(): Promise<void> {
    this.saving ??= this.storage
      .write(markKey, String(this.now()))
      // The mark in memory stays, and the next save tries again.
      .catch(() => {})
      .finally(() => {
        this.saving = undefined
        this.scheduleSave()
      })
    return this.saving
  }

  private scheduleSave(): void {
    clearTimeout(this.saveTimer)
    const [random = 0] = crypto.getRandomValues(new Uint32Array(1))
    this.saveTimer = setTimeout(
      () => {
        void this.save()
        this.onTimedSave()
      },
      180_000 + (random % 120_000),
    )
  }
}
