/**
 * Whether an account can read and write messages on this device.
 * - `ready`: the device holds the account's key pair.
 * - `none`: the service has no key of the account yet, so the account can simply get one.
 * - `backedUp`: the device lacks the key pair, but the user's backup password restores it.
 * - `lost`: the device lacks the key pair, and there is no backup. The account needs a new one.
 */
export type IdentityStatus = 'ready' | 'none' | 'backedUp' | 'lost'
