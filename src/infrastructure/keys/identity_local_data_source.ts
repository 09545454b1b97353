import type { E2eKeyPair } from '@/domain/keys/e2e_key_pair'
import type { PublicKeyRecord } from '@/domain/keys/public_key_record'
import { AsyncMutex } from '@/platform/promises/async_mutex'
import type { SecureStorage } from '@/platform/secure_storage/secure_storage'

/**
 * Stores the keys of each account and of its peers. A new private key never replaces the only copy of another one: each
 * is stored under its public key and, once the service has assigned a version, also under that, because old messages
 * only name the version.
 */
export class IdentityLocalDataSource {
  private readonly savingPeers = new AsyncMutex()

  constructor(private readonly storage: SecureStorage) {}

  /** Writes everything in one transaction, because a new public key with an old private key would be useless. */
  async saveKeyPair(
    accountId: string,
    { publicKey, privateKey, version }: E2eKeyPair,
    { isSynced }: { isSynced: boolean },
  ): Promise<void> {
    const own = ownKeys(accountId)
    const takesVersion = isSynced && (await this.read(own.privateKeyOf(version))) === null
    await this.storage.writeAll({
      [own.publicKey]: publicKey,
      [own.privateKey]: privateKey,
      [own.version]: String(version),
      [own.syncStatus]: String(isSynced),
      [own.privateKeyFor(publicKey)]: privateKey,
      ...(takesVersion && { [own.privateKeyOf(version)]: privateKey }),
    })
  }

  /**
   * Returns the current key pair. If a part of it is damaged, finds that part in the other places where it is stored.
   */
  async getKeyPair(accountId: string): Promise<E2eKeyPair | null> {
    const own = ownKeys(accountId)
    const stored = await this.storage.readIntact([own.publicKey, own.privateKey, own.version])
    const knownPublicKey = stored[own.publicKey]
    const privateKey =
      stored[own.privateKey] || (knownPublicKey && (await this.findPrivateKey(accountId, knownPublicKey)))
    if (!privateKey) return null
    const publicKey = knownPublicKey || (await this.findName(own.privateKeyFor(''), privateKey))
    if (!publicKey) return null
    const version =
      parseVersion(stored[own.version]) ?? parseVersion(await this.findName(own.privateKeyOf(''), privateKey))
    return { publicKey, privateKey, version: version ?? 1 }
  }

  getHistoricalPrivateKey(accountId: string, version: number): Promise<string | null> {
    return this.read(ownKeys(accountId).privateKeyOf(version))
  }

  /** Stores a key before it is known whether the service has it. Sets the sync status to false until that is clear. */
  keepPrivateKey(accountId: string, { publicKey, privateKey }: Omit<E2eKeyPair, 'version'>): Promise<void> {
    const own = ownKeys(accountId)
    return this.storage.writeAll({ [own.privateKeyFor(publicKey)]: privateKey, [own.syncStatus]: 'false' })
  }

  async findPrivateKey(accountId: string, publicKey: string): Promise<string | null> {
    const own = ownKeys(accountId)
    const kept = own.privateKeyFor(publicKey)
    const stored = await this.storage.readIntact([kept, own.publicKey, own.privateKey])
    // The current pair may have been stored before private keys were also kept by their public key.
    return stored[kept] ?? (stored[own.publicKey] === publicKey ? (stored[own.privateKey] ?? null) : null)
  }

  updateSyncStatus(accountId: string, isSynced: boolean): Promise<void> {
    return this.storage.write(ownKeys(accountId).syncStatus, String(isSynced))
  }

  async getSyncStatus(accountId: string): Promise<boolean> {
    return (await this.read(ownKeys(accountId).syncStatus)) === 'true'
  }

  /** A key that is not the latest is only stored under its version. A late answer does not replace a newer key. */
  savePeerPublicKey(
    accountId: string,
    peerUserId: string,
    key: PublicKeyRecord,
    { isLatest }: { isLatest: boolean },
  ): Promise<void> {
    const peer = peerKeys(accountId, peerUserId)
    return this.savingPeers.synchronized(async () => {
      const present = await this.getPeerPublicKey(accountId, peerUserId)
      const isNewest = isLatest && key.version >= (present?.version ?? 0)
      await this.storage.writeAll({
        ...(present && { [peer.publicKeyOf(present.version)]: present.publicKey }),
        [peer.publicKeyOf(key.version)]: key.publicKey,
        ...(isNewest && { [peer.publicKey]: key.publicKey, [peer.version]: String(key.version) }),
      })
    })
  }

  /** Returns the peer's key of the given version; without a version, the latest one. Null if it is not stored. */
  async getPeerPublicKey(
    accountId: string,
    peerUserId: string,
    version?: number,
  ): Promise<PublicKeyRecord | null> {
    const peer = peerKeys(accountId, peerUserId)
    if (version !== undefined) {
      const publicKey = await this.read(peer.publicKeyOf(version))
      if (publicKey) return { publicKey, version }
    }
    const stored = await this.storage.readIntact([peer.publicKey, peer.version])
    const [publicKey, latest] = [stored[peer.publicKey], parseVersion(stored[peer.version])]
    if (!publicKey || latest === null || (version !== undefined && version !== latest)) return null
    return { publicKey, version: latest }
  }

  private async read(key: string): Promise<string | null> {
    return (await this.storage.readIntact([key]))[key] ?? null
  }

  /** Finds the entry with this value. Returns its key without the prefix. */
  private async findName(prefix: string, value: string): Promise<string | null> {
    for (const key of await this.storage.keys(prefix)) {
      if ((await this.read(key)) === value) return key.slice(prefix.length)
    }
    return null
  }
}

function ownKeys(accountId: string) {
  const prefix = `user_${accountId}_identity_`
  return {
    publicKey: `${prefix}public_key`,
    privateKey: `${prefix}private_key`,
    version: `${prefix}key_version`,
    syncStatus: `${prefix}sync_status`,
    privateKeyOf: (version: number | '') => `${prefix}private_key_v${version}`,
    privateKeyFor: (publicKey: string) => `${prefix}private_key_for_${publicKey}`,
  }
}

function peerKeys(accountId: string, peerUserId: string) {
  const prefix = `user_${accountId}_identity_peer_${peerUserId}_`
  return {
    publicKey: `${prefix}public_key`,
    version: `${prefix}version`,
    publicKeyOf: (version: number) => `${prefix}public_key_v${version}`,
  }
}

function parseVersion(text: string | null | undefined): number | null {
  return text && /^\d+$/.test(text) ? Number(text) : null
}
