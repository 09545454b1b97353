import { AccountContext } from '@/core/context/account_context'
import { CryptoKeyMismatchFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import type { IdentityRepository } from '@/domain/keys/identity_repository'
import type { PublicKeyRecord } from '@/domain/keys/public_key_record'
import { equalValues } from '@/platform/state_holders/equal_values'
import { SingleFlight } from './single_flight'

/** In milliseconds, before the service is asked again for a version that it did not have. */
const pause = 60_000

/** Caches the public keys of one peer, for one account. */
export class PeerKeys {
  private latestKey: PublicKeyRecord | null = null
  private readonly keys = new Map<number, string>()
  /** The newest version that was announced. Older keys never become the latest one, even if they arrive later. */
  private announcedVersion = 0
  /** By version: when the service, which only had an older one, may be asked for this version again. */
  private readonly askAgainAt = new Map<number, number>()
  /** The newest version that is needed and still has to be requested; 0 if there is none. */
  private missingVersion = 0
  private readonly latestLoads = new SingleFlight<Result<PublicKeyRecord>>()
  private readonly keyLoads = new SingleFlight<Result<PublicKeyRecord>>()

  constructor(
    private readonly identities: IdentityRepository,
    private readonly accountId: string,
    private readonly peerUserId: string,
  ) {}

  async latest(options: { forceRefresh: boolean; localOnly: boolean }): Promise<Result<PublicKeyRecord>> {
    const { localOnly } = options
    const forceRefresh = (options.forceRefresh || this.missingVersion > 0) && !localOnly
    if (this.latestKey && !forceRefresh) return success(this.latestKey)
    // Joins only a request for the same missing version, because the answer to an earlier one may be an older key.
    const mode = localOnly ? 'local' : forceRefresh ? this.missingVersion : 'plain'
    return this.latestLoads.run(mode, async () => {
      if (forceRefresh) return this.fetchLatest()
      const stored = await this.findLatest()
      if (stored.ok && stored.value) return success(stored.value)
      if (!localOnly) return this.fetchLatest()
      return stored.ok ? failed(new CryptoKeyMismatchFailure(undefined, 'Local peer key not found.')) : stored
    })
  }

  async atVersion(version: number, localOnly: boolean): Promise<Result<string>> {
    const known = this.keys.get(version)
    if (known !== undefined) return success(known)
    const loaded = await this.keyLoads.run(`${version}${localOnly ? ':local' : ''}`, async () => {
      const stored = await this.identities.getLocalPeerPublicKey(this.accountId, this.peerUserId, version)
      if (stored.ok && stored.value) return success(stored.value)
      if (!localOnly) return this.fetch(version)
      return stored.ok
        ? failed(new CryptoKeyMismatchFailure(undefined, 'Local peer key version not found.'))
        : stored
    })
    if (!loaded.ok) return loaded
    this.keys.set(loaded.value.version, loaded.value.publicKey)
    return loaded.value.version === version
      ? success(loaded.value.publicKey)
      : failed(
          new CryptoKeyMismatchFailure(undefined, `Peer public key version ${version} is not available.`),
        )
  }

  private async knownVersion(): Promise<Result<number | null>> {
    if (this.latestKey) return success(this.latestKey.version)
    const stored = await this.findLatest()
    return stored.ok ? success(stored.value?.version ?? null) : stored
  }

  /** Returns the fetched key; null if no newer one is needed, or if the service lacked it a moment ago. */
  async ensureVersionAtLeast(
    minimum: number,
    fetchWhenUnknown: boolean,
  ): Promise<Result<PublicKeyRecord | null>> {
    if (minimum <= 0) return success(null)
    const known = await this.knownVersion()
    if (!known.ok) return known
    const isNeeded = known.value === null ? fetchWhenUnknown : known.value < minimum
    if (!isNeeded || performance.now() < (this.askAgainAt.get(minimum) ?? 0)) return success(null)
    this.missingVersion = Math.max(this.missingVersion, minimum)
    const fetched = await this.latest({ forceRefresh: true, localOnly: false })
    if (fetched.ok && fetched.value.version < minimum) {
      this.askAgainAt.set(minimum, performance.now() + pause)
    }
    return fetched
  }

  /** Notes that the peer has a key of this version now. */
  announce(version: number): void {
    this.announcedVersion = Math.max(this.announcedVersion, version)
    if (this.latestKey && this.latestKey.version < version) this.latestKey = null
    this.latestLoads.forget()
  }

  private async findLatest(): Promise<Result<PublicKeyRecord | null>> {
    const stored = await this.identities.getLocalPeerPublicKey(this.accountId, this.peerUserId)
    if (stored.ok && stored.value) this.rememberLatest(stored.value)
    return stored
  }

  private async fetchLatest(): Promise<Result<PublicKeyRecord>> {
    const { missingVersion } = this
    const fetched = await this.fetch()
    if (fetched.ok) {
      this.rememberLatest(fetched.value)
      if (this.missingVersion === missingVersion) this.missingVersion = 0
    }
    return fetched
  }

  private async fetch(version?: number): Promise<Result<PublicKeyRecord>> {
    const fetched = await AccountContext.run(this.accountId, () =>
      this.identities.getRemotePublicKey(this.peerUserId, version),
    )
    const isLatest = version === undefined
    if (!fetched.ok || (isLatest && equalValues(fetched.value, this.latestKey))) return fetched
    const saved = await this.identities.savePeerPublicKey(this.accountId, this.peerUserId, fetched.value, {
      isLatest,
    })
    return saved.ok ? fetched : saved
  }

  /** Not to be called for keys requested by version: new messages would then be encrypted with an old key. */
  private rememberLatest(key: PublicKeyRecord): void {
    this.keys.set(key.version, key.publicKey)
    if (key.version >= Math.max(this.latestKey?.version ?? 0, this.announcedVersion)) this.latestKey = key
  }
}
