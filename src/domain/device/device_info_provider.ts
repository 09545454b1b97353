import type { DeviceSnapshot } from './device_snapshot'

export abstract class DeviceInfoProvider {
  /** The result of the last `load`; an unknown device before the first one. */
  abstract readonly current: DeviceSnapshot
  abstract load(): Promise<DeviceSnapshot>
}
