import type { IdentityPrivateKey } from './identity_private_key'

/** Whether an account can read and write messages on this device, and if not, what can be done about it. */
export interface IdentityStatusData {
  /** The device holds a key pair. */
  readonly isReady: boolean
  /** The account has an identity, on the device or on the service. */
  readonly isRegistered: boolean
  /** Null when it was not asked, because the device holds a key pair. */
  readonly hasBackup: boolean | null
  readonly backup: IdentityPrivateKey | null
}
