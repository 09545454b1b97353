/** A small value that is stored for an account on this device. Numbers, booleans and objects are written as text. */
export interface UserSetting {
  readonly accountId: string
  readonly key: string
  readonly value: string
}
