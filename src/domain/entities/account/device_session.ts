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
