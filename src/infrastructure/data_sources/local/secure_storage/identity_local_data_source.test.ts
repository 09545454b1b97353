/*
 * Checks how keys are kept in secure storage: by account, by version, and with one latest key for
 * each peer. A fresh in-memory storage serves each test; some tests write raw entries or make a
 * read fail to reach states that saving alone does not produce.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { MemorySecureStorage } from '@/platform/secure_storage/memory_secure_storage'
import { SecureStorageError, type SecureStorageFault } from '@/platform/secure_storage/secure_storage'
import { IdentityLocalDataSource } from './identity_local_data_source'

let storage: MemorySecureStorage
let identities: IdentityLocalDataSource

beforeEach(() => {
  storage = new MemorySecureStorage()
  identities = new IdentityLocalDataSource(storage)
})

describe('IdentityLocalDataSource', () => {
  it('keeps every private key under its version, for each account apart', async () => {
    const first = { publicKey: 'P1', privateKey: 'S1', version: 1 }
    const second = { publicKey: 'P2', privateKey: 'S2', version: 2 }
    await identities.saveKeyPair('a', first)
    await identities.saveKeyPair('a', second)
    expect(await identities.getKeyPair('a')).toEqual(second)
    expect(await identities.getHistoricalPrivateKey('a', 1)).toBe('S1')
    expect(await identities.getHistoricalPrivateKey('a', 2)).toBe('S2')
    expect(await identities.getKeyPair('b')).toBeNull()

    await identities.updateSyncStatus('a', true)
    // A status that was never written reads as false.
    expect([await identities.getSyncStatus('a'), await identities.getSyncStatus('b')]).toEqual([true, false])
  })

  it('reads a pair that was stored without a version as the first', async () => {
    await storage.writeAll({ user_a_identity_public_key: 'P', user_a_identity_private_key: 'S' })
    expect(await identities.getKeyPair('a')).toEqual({ publicKey: 'P', privateKey: 'S', version: 1 })
  })

  it('answers a peer’s latest key, and older ones by version', async () => {
    const peer = (version?: number) => identities.getPeerPublicKey('a', 'p', version)
    // A key from before keys were kept by version.
    await storage.writeAll({
      user_a_identity_peer_p_public_key: 'K2',
      user_a_identity_peer_p_version: '2',
    })
    // Nothing is stored under version 2 itself; the latest entry answers because its version
    // matches.
    expect(await peer(2)).toEqual({ publicKey: 'K2', version: 2 })
    await identities.savePeerPublicKey('a', 'p', { publicKey: 'K3', version: 3 }, { isLatest: true })
    expect(await peer()).toEqual({ publicKey: 'K3', version: 3 })
    // Saving K3 first copied the present K2 under its version, otherwise it would be lost here.
    expect(await peer(2)).toEqual({ publicKey: 'K2', version: 2 })
    expect(await peer(1)).toBeNull()
    const older = { publicKey: 'K1', version: 1 }
    const newer = { publicKey: 'K4', version: 4 }
    // Both claim to be the latest and are saved at once. The saves run one by one, and version 1
    // is lower than 4, so K1 is kept only under its version.
    await Promise.all(
      [newer, older].map((key) => identities.savePeerPublicKey('a', 'p', key, { isLatest: true })),
    )
    expect([await peer(), await peer(1)]).toEqual([newer, older])
    expect(await identities.getPeerPublicKey('b', 'p')).toBeNull()
  })

  it('takes keys that will never open again for missing, but not those that cannot be read right now', async () => {
    const pair = { publicKey: 'P1', privateKey: 'S1', version: 1 }
    const read = vi.spyOn(storage, 'readAll')
    // Only the next read fails; later ones reach the real storage again.
    const lose = (reason: SecureStorageFault) =>
      read.mockRejectedValueOnce(new SecureStorageError(reason, 'lost', null))
    await identities.saveKeyPair('a', pair)
    // A failure that may pass has to surface: a null here would look as if the account had no
    // keys.
    lose('failed')
    await expect(identities.getKeyPair('a')).rejects.toThrow('lost')
    lose('unreadable')
    expect(await identities.getKeyPair('a')).toBeNull()
    // Hits the read that saving does first. The present key then counts as missing, so version 1
    // is compared with 0 and becomes the latest.
    lose('unreadable')
    await identities.savePeerPublicKey('a', 'p', { publicKey: 'K1', version: 1 }, { isLatest: true })
    expect(await identities.getPeerPublicKey('a', 'p')).toEqual({ publicKey: 'K1', version: 1 })
  })
})
