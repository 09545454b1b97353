import { SecureTimeService } from '@/application/device/secure_time_service'
import type { MonotonicClock } from '@/domain/device/monotonic_clock'
import { deviceTime } from '@/platform/calendar/device_time'
import type { AppLifecycle } from '@/platform/lifecycle/app_lifecycle'
import type { SecureStorage } from '@/platform/secure_storage/secure_storage'

const markKey = 'security.secure_time_high_water_mark'

/**
 * Starts with the device's time and then follows the monotonic clock. Every few minutes, the latest time is stored (the
 * high-water mark), so that the time does not go back behind it at a later start.
 */
export class SecureTimeServiceImpl extends SecureTimeService {
  private anchor: { time: number; elapsed: number } | undefined
  private highWaterMark = 0
  private initialising: Promise<void> | undefined
  private saving: Promise<void> | undefined
  private saveTimer: ReturnType<typeof setTimeout> | undefined

  /** `onTimedSave` is called with each periodic save, every three to five minutes. */
  constructor(
    private readonly storage: SecureStorage,
    private readonly clock: MonotonicClock,
    private readonly lifecycle: AppLifecycle,
    private readonly onTimedSave: () => void,
  ) {
    super()
  }

  /** Has to be awaited before anything that needs the time is created. */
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
    // Without a readable mark, the time starts from the device's clock, as at the very first start.
    const stored = await this.storage.read(markKey).catch(() => null)
    if (stored && /^\d+$/.test(stored)) this.highWaterMark = Number(stored)
    this.followDeviceTime()
    this.lifecycle.hidden$.subscribe(() => this.save())
    this.lifecycle.resumed$.subscribe(() => this.followDeviceTime())
    this.scheduleSave()
  }

  /**
   * Catches up with the device's clock if that is ahead, because the monotonic clock may have stood still while the
   * phone slept.
   */
  private followDeviceTime(): void {
    const time = Math.max(this.anchor ? this.now() : this.highWaterMark, deviceTime().getTime())
    this.anchor = { time, elapsed: this.clock.elapsedMilliseconds }
  }

  private save(): Promise<void> {
    this.saving ??= this.storage
      .write(markKey, String(this.now()))
      // The mark is still in memory, and the next save tries again.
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
