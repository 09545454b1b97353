import { attempt } from '@/application/keys/attempt'
import type { E2eeKeyStore } from '@/application/keys/e2ee_key_store'
import { AccountContext } from '@/core/context/account_context'
import { mapResult, type Result, success } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { CryptoService } from '@/domain/keys/crypto_service'
import type { PublicKeyRecord } from '@/domain/keys/public_key_record'
import type { MessageKeys } from './message_keys'

export interface GetSharedSecretParams extends MessageKeys {
  /** Asks the service for the peer's newest key. */
  readonly forceRefresh?: boolean
  /** Uses only keys that are on this device. */
  readonly localOnly?: boolean
}

/** A secret that only two users can compute, and the versions of the keys from which it was computed. */
export interface SharedSecret {
  readonly secret: string
  readonly myKeyVersion: number
  readonly peerKeyVersion: number
}

export class GetSharedSecretUseCase extends AccountUseCase<SharedSecret, GetSharedSecretParams> {
  /**
   * A cache of the secrets of each account. An entry is found by the two keys themselves, not by their versions, so it
   * never becomes invalid.
   */
  private readonly secrets = new Map<string, Map<string, string>>()

  constructor(
    private readonly keyStore: E2eeKeyStore,
    private readonly crypto: CryptoService,
  ) {
    super()
  }

  clearAccount(accountId: string): void {
    this.secrets.delete(accountId)
  }

  protected async execute(params: GetSharedSecretParams): Promise<Result<SharedSecret>> {
    const accountId = AccountContext.currentId
    const mine = await this.ownKey(accountId, params)
    if (!mine.ok) return mine
    const { privateKey, version: myKeyVersion } = mine.value
    const isOwn = params.peerUserId === accountId
    const peer = isOwn ? await this.ownPublicKey(privateKey, params) : await this.peerKey(accountId, params)
    if (!peer.ok) return peer
    const { publicKey, version: peerKeyVersion } = peer.value
    const secret = await this.compute(accountId, privateKey, publicKey)
    return mapResult(secret, (value) => ({ secret: value, myKeyVersion, peerKeyVersion }))
  }

  private async ownKey(
    accountId: string,
    { myKeyVersion: version, localOnly }: GetSharedSecretParams,
  ): Promise<Result<{ privateKey: string; version: number }>> {
    if (version === null) return this.keyStore.requireMyKeyPair(accountId)
    const loaded = await this.keyStore.myPrivateKey(accountId, version, { localOnly })
    return mapResult(loaded, (privateKey) => ({ privateKey, version }))
  }

  private ownPublicKey(
    privateKey: string,
    { peerKeyVersion }: GetSharedSecretParams,
  ): Promise<Result<PublicKeyRecord>> {
    return attempt('Failed to derive public key', async () => ({
      publicKey: await this.crypto.derivePublicKey(privateKey),
      version: peerKeyVersion ?? 0,
    }))
  }

  private async peerKey(
    accountId: string,
    { peerUserId, peerKeyVersion: version, forceRefresh, localOnly }: GetSharedSecretParams,
  ): Promise<Result<PublicKeyRecord>> {
    if (version === null) return this.keyStore.peerLatest(accountId, peerUserId, { forceRefresh, localOnly })
    const loaded = await this.keyStore.peerPublicKeyAtVersion(accountId, peerUserId, version, { localOnly })
    return mapResult(loaded, (publicKey) => ({ publicKey, version }))
  }

  private async compute(accountId: string, privateKey: string, publicKey: string): Promise<Result<string>> {
    const secrets = this.secrets.get(accountId) ?? new Map<string, string>()
    this.secrets.set(accountId, secrets)
    const keys = `${privateKey} ${publicKey}`
    const known = secrets.get(keys)
    if (known !== undefined) return success(known)
    const computed = await attempt('Failed to compute shared secret', () =>
      this.crypto.computeSharedSecret(privateKey, publicKey),
    )
    if (computed.ok) secrets.set(keys, computed.value)
    return computed
  }
}
