/** A small value that an account keeps on this device. Numbers, flags and structures are written as text. */
export interface UserSetting {
  readonly accountId: string
  readonly key: string
  readonly value: string
}
