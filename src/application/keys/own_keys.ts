import { AccountContext } from '@/core/context/account_context'
import { CryptoKeyMismatchFailure } from '@/core/errors/failure'
import { failed, type Result, type Success, success } from '@/core/errors/result'
import type { E2eKeyPair } from '@/domain/keys/e2e_key_pair'
import type { IdentityRepository } from '@/domain/keys/identity_repository'
import type { RemoteIdentity } from '@/domain/keys/remote_identity'
import { SingleFlight } from './single_flight'

/**
 * Caches an account's own keys until they change. Then a new object replaces this one, so loads that began before the
 * change cannot bring back the old keys.
 */
export class OwnKeys {
  private pair: E2eKeyPair | null = null
  private identity: Success<RemoteIdentity | null> | null = null
  private readonly pairLoads = new SingleFlight<Result<E2eKeyPair | null>>()
  private readonly identityLoads = new SingleFlight<Result<RemoteIdentity | null>>()
  private readonly earlierKeyLoads = new SingleFlight<Result<string | null>>()

  constructor(
    private readonly identities: IdentityRepository,
    private readonly accountId: string,
    /** The private keys of earlier versions. Null for a version whose key this device has never had. */
    private readonly earlierKeys: Map<number, string | null> = new Map(),
  ) {}

  /** Returns the cache for the time after a key change, in which the present private key is an earlier one. */
  afterChange(): OwnKeys {
    const earlierKeys = new Map([...this.earlierKeys].filter(([, privateKey]) => privateKey !== null))
    if (this.pair) earlierKeys.set(this.pair.version, this.pair.privateKey)
    return new OwnKeys(this.identities, this.accountId, earlierKeys)
  }

  async keyPair(): Promise<Result<E2eKeyPair | null>> {
    if (this.pair) return success(this.pair)
    return this.pairLoads.run('pair', async () => {
      const loaded = await this.identities.getLocalKeyPair(this.accountId)
      if (loaded.ok) this.pair = loaded.value
      return loaded
    })
  }

  async requireKeyPair(): Promise<Result<E2eKeyPair>> {
    const pair = await this.keyPair()
    if (!pair.ok) return pair
    return pair.value
      ? success(pair.value)
      : failed(new CryptoKeyMismatchFailure(undefined, 'Local key pair not found.'))
  }

  async privateKey(version?: number, { localOnly = false } = {}): Promise<Result<string>> {
    const pair = await this.requireKeyPair()
    if (!pair.ok) return pair
    if (version === undefined || version === pair.value.version) return success(pair.value.privateKey)
    const earlier = await this.earlierKey(version, localOnly)
    if (!earlier.ok) return earlier
    return earlier.value === null ? failed(new CryptoKeyMismatchFailure()) : success(earlier.value)
  }

  async remoteIdentity(forceRefresh: boolean): Promise<Result<RemoteIdentity | null>> {
    if (this.identity && !forceRefresh) return this.identity
    return this.identityLoads.run(forceRefresh ? 'force' : 'plain', async () => {
      const loaded = await AccountContext.run(this.accountId, () => this.identities.getRemoteIdentity())
      if (loaded.ok) this.identity = loaded
      return loaded
    })
  }

  private async earlierKey(version: number, localOnly: boolean): Promise<Result<string | null>> {
    const known = this.earlierKeys.get(version)
    if (known !== undefined) return success(known)
    return this.earlierKeyLoads.run(`${version}${localOnly ? ':local' : ''}`, async () => {
      const kept = await this.identities.getHistoricalPrivateKey(this.accountId, version)
      const isFound = kept.ok && kept.value !== null
      const loaded = isFound || !kept.ok || localOnly ? kept : await this.findRegistered(version)
      if (loaded.ok && (loaded.value !== null || !localOnly)) this.earlierKeys.set(version, loaded.value)
      return loaded
    })
  }

  /** Finds a key whose version only the service knows, because the answer to its registration was lost. */
  private async findRegistered(version: number): Promise<Result<string | null>> {
    const { identities, accountId } = this
    const registered = await AccountContext.run(accountId, () =>
      identities.getRemotePublicKey(accountId, version),
    )
    return registered.ok ? identities.findPrivateKey(accountId, registered.value.publicKey) : registered
  }
}
