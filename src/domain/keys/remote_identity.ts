import type { IdentityPrivateKey } from './identity_private_key'

/** The version of an account's key at the security service, and the backup that is stored there. */
export interface RemoteIdentity {
  readonly version: number
  readonly backup: IdentityPrivateKey | null
}
