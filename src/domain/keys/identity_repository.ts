import type { Result } from '@/core/errors/result'
import type { E2eKeyPair } from './e2e_key_pair'
import type { IdentityPrivateKey } from './identity_private_key'
import type { PublicKeyRecord } from './public_key_record'
import type { RemoteIdentity } from './remote_identity'

/**
 * Own and peers' keys, on this device and on the security service. The device keeps a set for each account; the
 * service answers for the account of the running context.
 */
export abstract class IdentityRepository {
  abstract getLocalKeyPair(accountId: string): Promise<Result<E2eKeyPair | null>>
  /** `isSynced`: the service holds the pair under this version. Then it is also found by the version, for ever. */
  abstract saveLocalKeyPair(
    accountId: string,
    keyPair: E2eKeyPair,
    state: { isSynced: boolean },
  ): Promise<Result<void>>
  /** Whether the service is known to hold the device's public key. */
  abstract getSyncStatus(accountId: string): Promise<Result<boolean>>
  abstract updateSyncStatus(accountId: string, isSynced: boolean): Promise<Result<void>>
  abstract getHistoricalPrivateKey(accountId: string, version: number): Promise<Result<string | null>>

  /** Keeps a key that the service may come to hold. Which one it holds is open from now on. */
  abstract keepPrivateKey(accountId: string, keyPair: Omit<E2eKeyPair, 'version'>): Promise<Result<void>>
  /** The private half of any pair that this device ever had. */
  abstract findPrivateKey(accountId: string, publicKey: string): Promise<Result<string | null>>

  /** The peer's key of that version, or else the latest one. */
  abstract getLocalPeerPublicKey(
    accountId: string,
    peerUserId: string,
    version?: number,
  ): Promise<Result<PublicKeyRecord | null>>
  /** `isLatest`: the peer's present key, not one that was asked for by its version. */
  abstract savePeerPublicKey(
    accountId: string,
    peerUserId: string,
    key: PublicKeyRecord,
    kind: { isLatest: boolean },
  ): Promise<Result<void>>

  /** Null when the account has no identity. */
  abstract getRemoteIdentity(): Promise<Result<RemoteIdentity | null>>
  /** Any user's key, the present one unless a version is given. */
  abstract getRemotePublicKey(userId: string, version?: number): Promise<Result<PublicKeyRecord>>
  abstract createUserIdentity(publicKey: string): Promise<Result<void>>
  /** Replaces the registered key, and its backup with it. */
  abstract changeKey(publicKey: string, backup: IdentityPrivateKey): Promise<Result<void>>
  abstract updateEncryptedPrivateKey(backup: IdentityPrivateKey): Promise<Result<void>>
}
