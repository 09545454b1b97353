import type { IdentityPrivateKey } from './identity_private_key'

/** What the security service holds of an account's identity. */
export interface RemoteIdentity {
  readonly version: number
  readonly backup: IdentityPrivateKey | null
}
