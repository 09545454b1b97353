import type { DeviceSnapshot } from './device_snapshot'

export abstract class DeviceInfoProvider {
  /** What the last `load` found, readable at any moment; an unknown device before the first. */
  abstract readonly current: DeviceSnapshot
  abstract load(): Promise<DeviceSnapshot>
}
