/**
 * Whether an account can read and write messages on this device.
 * - `ready`: the device holds its key pair.
 * - `none`: the account has no identity yet; it can simply get one.
 * - `backedUp`: only the service knows the identity; the user's backup password restores it.
 * - `lost`: only the service knows it, without a backup; the account needs a new key.
 */
export type IdentityStatus = 'ready' | 'none' | 'backedUp' | 'lost'
