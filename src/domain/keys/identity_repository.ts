import type { Result } from '@/core/errors/result'
import type { E2eKeyPair } from './e2e_key_pair'
import type { IdentityPrivateKey } from './identity_private_key'
import type { PublicKeyRecord } from './public_key_record'
import type { RemoteIdentity } from './remote_identity'

/**
 * Stores the keys of accounts and of their peers on this device, and exchanges keys with the security service. Requests
 * to the service are made for the account of the current `AccountContext`.
 */
export abstract class IdentityRepository {
  abstract getLocalKeyPair(accountId: string): Promise<Result<E2eKeyPair | null>>
  /** `isSynced`: the service has the pair under this version. Only then can `getHistoricalPrivateKey` find it. */
  abstract saveLocalKeyPair(
    accountId: string,
    keyPair: E2eKeyPair,
    state: { isSynced: boolean },
  ): Promise<Result<void>>
  /** Whether the service is known to hold the device's public key. */
  abstract getSyncStatus(accountId: string): Promise<Result<boolean>>
  abstract updateSyncStatus(accountId: string, isSynced: boolean): Promise<Result<void>>
  abstract getHistoricalPrivateKey(accountId: string, version: number): Promise<Result<string | null>>

  /**
   * Stores a key before it is known whether the service has registered it. Sets the sync status to false until then.
   */
  abstract keepPrivateKey(accountId: string, keyPair: Omit<E2eKeyPair, 'version'>): Promise<Result<void>>
  /** Returns the private key for this public key, even of an earlier pair; null if it is not stored on this device. */
  abstract findPrivateKey(accountId: string, publicKey: string): Promise<Result<string | null>>

  /** Returns the peer's key of the given version, or the latest one if no version is given. */
  abstract getLocalPeerPublicKey(
    accountId: string,
    peerUserId: string,
    version?: number,
  ): Promise<Result<PublicKeyRecord | null>>
  /** `isLatest`: this is the peer's current key, not one that was requested by its version. */
  abstract savePeerPublicKey(
    accountId: string,
    peerUserId: string,
    key: PublicKeyRecord,
    kind: { isLatest: boolean },
  ): Promise<Result<void>>

  /** Returns null if the account has no identity. */
  abstract getRemoteIdentity(): Promise<Result<RemoteIdentity | null>>
  /** Returns any user's key: the current one, unless a version is given. */
  abstract getRemotePublicKey(userId: string, version?: number): Promise<Result<PublicKeyRecord>>
  abstract createUserIdentity(publicKey: string): Promise<Result<void>>
  /** Replaces the registered key, and its backup with it. */
  abstract changeKey(publicKey: string, backup: IdentityPrivateKey): Promise<Result<void>>
  abstract updateEncryptedPrivateKey(backup: IdentityPrivateKey): Promise<Result<void>>
}
