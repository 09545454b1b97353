/** One place where the account is signed in. */
export interface DeviceSession {
  id: string
  loginId: string
  clientApp: string
  platform: string
  deviceName: string
  osVersion: string
  lastLoginAtUtc: Date
  /** Whether it is this device. */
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

/** "Android 15": the device's system as its users know it, as far as it was told. */
export function systemOf({ platform, osVersion }: DeviceSession): string {
  const version = osVersion === 'unknown' ? '' : osVersion.replace(/_/g, '.')
  return `${systemNames.get(platform.toLowerCase()) ?? ''} ${version}`.trim()
}
