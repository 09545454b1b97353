/*
 * Loads an account's key pair, earlier private keys and remote identity through the repository and
 * remembers what was found. A request for a private key first needs the present pair, even when it
 * names an earlier version, so without a local pair it fails before older keys are looked at.
 * Failed loads are not remembered, so a later call asks again. After a key change the caller has
 * to go on with the object that afterChange returns.
 */
import { AccountContext } from '@/core/context/account_context'
import { CryptoKeyMismatchFailure } from '@/core/errors/failure'
import { failed, type Result, type Success, success } from '@/core/errors/result'
import type { E2eKeyPair } from '@/domain/entities/identity/e2e_key_pair'
import type { RemoteIdentity } from '@/domain/entities/identity/remote_identity'
import type { IdentityRepository } from '@/domain/repositories/identity_repository'
import { SingleFlight } from './single_flight'

/**
 * An account's own keys, from one key change to the next. Loads that a change overtakes end in the old object,
 * where nobody reads them.
 */
export class OwnKeys {
  private pair: E2eKeyPair | null = null
  private identity: Success<RemoteIdentity | null> | null = null
  private readonly pairLoads = new SingleFlight<Result<E2eKeyPair | null>>()
  private readonly identityLoads = new SingleFlight<Result<RemoteIdentity | null>>()
  private readonly earlierKeyLoads = new SingleFlight<Result<string>>()

  constructor(
    private readonly identities: IdentityRepository,
    private readonly accountId: string,
    private readonly earlierKeys: Map<number, string> = new Map(),
  ) {}

  /** The keys after a change: the present private key has become an earlier one. */
  afterChange(): OwnKeys {
    // A copy, so a load still running in the old object cannot write into the new one's map.
    const earlierKeys = new Map(this.earlierKeys)
    // If version 3 was loaded here and the new pair is version 4, privateKey(3) on the new object
    // is answered from this map.
    if (this.pair) earlierKeys.set(this.pair.version, this.pair.privateKey)
    return new OwnKeys(this.identities, this.accountId, earlierKeys)
  }

  async keyPair(): Promise<Result<E2eKeyPair | null>> {
    if (this.pair) return success(this.pair)
    return this.pairLoads.run('pair', async () => {
      const loaded = await this.identities.getLocalKeyPair(this.accountId)
      // A null pair does not count as an answer: the next call asks the repository again.
      if (loaded.ok) this.pair = loaded.value
      return loaded
    })
  }

  async requireKeyPair(): Promise<Result<E2eKeyPair>> {
    const pair = await this.keyPair()
    if (!pair.ok) return pair
    return pair.value
      ? success(pair.value)
      : failed(new CryptoKeyMismatchFailure('Local key pair not found.'))
  }

  async privateKey(version?: number): Promise<Result<string>> {
    const pair = await this.requireKeyPair()
    if (!pair.ok) return pair
    if (version === undefined || version === pair.value.version) return success(pair.value.privateKey)
    const known = this.earlierKeys.get(version)
    return known === undefined ? this.loadEarlierKey(version) : success(known)
  }

  async remoteIdentity(forceRefresh: boolean): Promise<Result<RemoteIdentity | null>> {
    // The whole result is kept, so an identity found to be null also counts as known, unlike a
    // missing pair.
    if (this.identity && !forceRefresh) return this.identity
    return this.identityLoads.run(forceRefresh ? 'force' : 'plain', async () => {
      const loaded = await AccountContext.run(this.accountId, () => this.identities.getRemoteIdentity())
      // A failed refresh leaves the former identity in place.
      if (loaded.ok) this.identity = loaded
      return loaded
    })
  }

  private loadEarlierKey(version: number): Promise<Result<string>> {
    return this.earlierKeyLoads.run(version, async () => {
      const loaded = await this.identities.getHistoricalPrivateKey(this.accountId, version)
      if (!loaded.ok) return loaded
      if (loaded.value === null) {
        return failed(new CryptoKeyMismatchFailure(`Private key version ${version} is not available.`))
      }
      this.earlierKeys.set(version, loaded.value)
      return success(loaded.value)
    })
  }
}
