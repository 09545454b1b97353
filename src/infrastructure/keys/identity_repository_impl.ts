import type { Guard } from '@/core/errors/guard'
import type { Result } from '@/core/errors/result'
import { ValidationException } from '@/core/exceptions/server_exception'
import { decodeBase64, encodeBase64 } from '@/core/json/base64'
import type { E2eKeyPair } from '@/domain/keys/e2e_key_pair'
import type { IdentityPrivateKey } from '@/domain/keys/identity_private_key'
import { IdentityRepository } from '@/domain/keys/identity_repository'
import type { PublicKeyRecord } from '@/domain/keys/public_key_record'
import type { RemoteIdentity } from '@/domain/keys/remote_identity'
import { toIdentityPrivateKey, toKeyBackupDto } from '@/infrastructure/profile/identity_user_mapper'
import type { IdentityLocalDataSource } from './identity_local_data_source'
import type { IdentityRemoteDataSource } from './identity_remote_data_source'

export class IdentityRepositoryImpl extends IdentityRepository {
  constructor(
    private readonly local: IdentityLocalDataSource,
    private readonly remote: IdentityRemoteDataSource,
    private readonly guard: Guard,
  ) {
    super()
  }

  getLocalKeyPair(accountId: string): Promise<Result<E2eKeyPair | null>> {
    return this.run('getLocalKeyPair', () => this.local.getKeyPair(accountId))
  }

  saveLocalKeyPair(
    accountId: string,
    keyPair: E2eKeyPair,
    state: { isSynced: boolean },
  ): Promise<Result<void>> {
    return this.run('saveLocalKeyPair', () => this.local.saveKeyPair(accountId, keyPair, state))
  }

  getSyncStatus(accountId: string): Promise<Result<boolean>> {
    return this.run('getSyncStatus', () => this.local.getSyncStatus(accountId))
  }

  updateSyncStatus(accountId: string, isSynced: boolean): Promise<Result<void>> {
    return this.run('updateSyncStatus', () => this.local.updateSyncStatus(accountId, isSynced))
  }

  getHistoricalPrivateKey(accountId: string, version: number): Promise<Result<string | null>> {
    return this.run('getHistoricalPrivateKey', () => this.local.getHistoricalPrivateKey(accountId, version))
  }

  keepPrivateKey(accountId: string, keyPair: Omit<E2eKeyPair, 'version'>): Promise<Result<void>> {
    return this.run('keepPrivateKey', () => this.local.keepPrivateKey(accountId, keyPair))
  }

  findPrivateKey(accountId: string, publicKey: string): Promise<Result<string | null>> {
    return this.run('findPrivateKey', () => this.local.findPrivateKey(accountId, publicKey))
  }

  getLocalPeerPublicKey(
    accountId: string,
    peerUserId: string,
    version?: number,
  ): Promise<Result<PublicKeyRecord | null>> {
    return this.run('getLocalPeerPublicKey', () =>
      this.local.getPeerPublicKey(accountId, peerUserId, version),
    )
  }

  savePeerPublicKey(
    accountId: string,
    peerUserId: string,
    key: PublicKeyRecord,
    kind: { isLatest: boolean },
  ): Promise<Result<void>> {
    return this.run('savePeerPublicKey', () => this.local.savePeerPublicKey(accountId, peerUserId, key, kind))
  }

  getRemoteIdentity(): Promise<Result<RemoteIdentity | null>> {
    return this.run('getRemoteIdentity', async () => {
      try {
        const answer = await this.remote.getPrivateKey()
        return { version: answer.version, backup: toIdentityPrivateKey(answer) }
      } catch (error) {
        const hasNone =
          error instanceof ValidationException && error.code === 'security.user_identity.not_found'
        if (hasNone) return null
        throw error
      }
    })
  }

  getRemotePublicKey(userId: string, version?: number): Promise<Result<PublicKeyRecord>> {
    return this.run('getRemotePublicKey', async () => {
      const answer = await this.remote.getPublicKey(userId, version)
      return { publicKey: encodeBase64(answer.publicKey), version: answer.version }
    })
  }

  createUserIdentity(publicKey: string): Promise<Result<void>> {
    return this.run('createUserIdentity', () => this.remote.create(publicKey))
  }

  changeKey(publicKey: string, backup: IdentityPrivateKey): Promise<Result<void>> {
    return this.run('changeKey', () => this.remote.changeKey(decodeBase64(publicKey), toKeyBackupDto(backup)))
  }

  updateEncryptedPrivateKey(backup: IdentityPrivateKey): Promise<Result<void>> {
    return this.run('updateEncryptedPrivateKey', () =>
      this.remote.updateEncryptedPrivateKey(toKeyBackupDto(backup)),
    )
  }

  private run<T>(operation: string, action: () => Promise<T>): Promise<Result<T>> {
    return this.guard.runAsync(action, { context: `IdentityRepository.${operation}` })
  }
}
