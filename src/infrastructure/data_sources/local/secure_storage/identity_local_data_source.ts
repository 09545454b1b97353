import { AsyncMutex } from '@/core/helpers/async_mutex'
import type { E2eKeyPair } from '@/domain/entities/identity/e2e_key_pair'
import type { PublicKeyRecord } from '@/domain/entities/identity/public_key_record'
import { type SecureStorage, SecureStorageError } from '@/platform/secure_storage/secure_storage'

/**
 * Each account's own keys and those of its peers. Every key also stays under its version, since old messages
 * open with nothing else.
 */
export class IdentityLocalDataSource {
  private readonly savingPeers = new AsyncMutex()

  constructor(private readonly storage: SecureStorage) {}

  /** In one transaction: a new public key beside an old private one would be of no use to anybody. */
  saveKeyPair(accountId: string, { publicKey, privateKey, version }: E2eKeyPair): Promise<void> {
    const own = ownKeys(accountId)
    return this.storage.writeAll({
      [own.publicKey]: publicKey,
      [own.privateKey]: privateKey,
      [own.version]: String(version),
      [own.privateKeyOf(version)]: privateKey,
    })
  }

  async getKeyPair(accountId: string): Promise<E2eKeyPair | null> {
    const own = ownKeys(accountId)
    const stored = await this.readAll([own.publicKey, own.privateKey, own.version])
    const [publicKey, privateKey] = [stored[own.publicKey], stored[own.privateKey]]
    if (!publicKey || !privateKey) return null
    return { publicKey, privateKey, version: parseVersion(stored[own.version]) ?? 1 }
  }

  getHistoricalPrivateKey(accountId: string, version: number): Promise<string | null> {
    return this.read(ownKeys(accountId).privateKeyOf(version))
  }

  updateSyncStatus(accountId: string, isSynced: boolean): Promise<void> {
    return this.storage.write(ownKeys(accountId).syncStatus, String(isSynced))
  }

  async getSyncStatus(accountId: string): Promise<boolean> {
    return (await this.read(ownKeys(accountId).syncStatus)) === 'true'
  }

  /** One that is not the latest is only kept under its version. A late answer does not replace a newer key. */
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

  /** The peer's key of that version, or else the latest one. */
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
    const stored = await this.readAll([peer.publicKey, peer.version])
    const [publicKey, latest] = [stored[peer.publicKey], parseVersion(stored[peer.version])]
    if (!publicKey || latest === null || (version !== undefined && version !== latest)) return null
    return { publicKey, version: latest }
  }

  private async read(key: string): Promise<string | null> {
    return (await this.readAll([key]))[key] ?? null
  }

  /** Values that will never open again count as missing, so that new ones can take their place. */
  private async readAll(keys: readonly string[]): Promise<Readonly<Record<string, string | null>>> {
    try {
      return await this.storage.readAll(keys)
    } catch (error) {
      if (error instanceof SecureStorageError && error.reason === 'unreadable') return {}
      throw error
    }
  }
}

function ownKeys(accountId: string) {
  const prefix = `user_${accountId}_identity_`
  return {
    publicKey: `${prefix}public_key`,
    privateKey: `${prefix}private_key`,
    version: `${prefix}key_version`,
    syncStatus: `${prefix}sync_status`,
    privateKeyOf: (version: number) => `${prefix}private_key_v${version}`,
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
