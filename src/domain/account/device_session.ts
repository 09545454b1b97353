/** A sign-in of the account on one device. */
export interface DeviceSession {
  id: string
  loginId: string
  clientApp: string
  platform: string
  deviceName: string
  osVersion: string
  lastLoginAtUtc: Date
  /** Whether this is the session of the device in use. */
  isCurrent: boolean
}

export interface DeviceSessionPage {
  items: DeviceSession[]
  /** Null on the last page. */
  nextCursor: string | null
}

const systemNames: ReadonlyMap<string, string> = new Map([
  ['android', 'Android'],
  ['ios', 'iOS'],
  ['windows', 'Windows'],
  ['macos', 'macOS'],
  ['linux', 'Linux'],
])

/** Returns the name and version of the device's system, as in "Android 15". Leaves out what is unknown. */
export function systemOf({ platform, osVersion }: DeviceSession): string {
  const version = osVersion === 'unknown' ? '' : osVersion.replace(/_/g, '.')
  return `${systemNames.get(platform.toLowerCase()) ?? ''} ${version}`.trim()
}
