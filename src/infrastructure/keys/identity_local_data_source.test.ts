import { beforeEach, describe, expect, it } from 'vitest'
import { MemorySecureStorage } from '@/platform/secure_storage/memory_secure_storage'
import { IdentityLocalDataSource } from './identity_local_data_source'

let storage: MemorySecureStorage
let identities: IdentityLocalDataSource

beforeEach(() => {
  storage = new MemorySecureStorage()
  identities = new IdentityLocalDataSource(storage)
})

const pairOf = (version: number, name = version) => ({
  publicKey: `P${name}`,
  privateKey: `S${name}`,
  version,
})
const synced = { isSynced: true }

describe('IdentityLocalDataSource', () => {
  it('keeps every private key under its version, separately for each account', async () => {
    await identities.saveKeyPair('a', pairOf(1), synced)
    await identities.saveKeyPair('a', pairOf(2), synced)
    expect(await identities.getKeyPair('a')).toEqual(pairOf(2))
    expect(await identities.getHistoricalPrivateKey('a', 1)).toBe('S1')
    expect(await identities.getHistoricalPrivateKey('a', 2)).toBe('S2')
    expect([await identities.getKeyPair('b'), await identities.findPrivateKey('b', 'P1')]).toEqual([
      null,
      null,
    ])
    expect([await identities.getSyncStatus('a'), await identities.getSyncStatus('b')]).toEqual([true, false])
  })

  it('never loses a private key when another one is stored', async () => {
    // The first key is not registered yet, so version 1 may turn out to be the key of another device.
    await identities.saveKeyPair('a', pairOf(1, 7), { isSynced: false })
    await identities.saveKeyPair('a', pairOf(1, 8), synced)
    await identities.saveKeyPair('a', pairOf(1, 9), synced)
    await identities.keepPrivateKey('a', pairOf(2))
    expect([await identities.getKeyPair('a'), await identities.getSyncStatus('a')]).toEqual([
      pairOf(1, 9),
      false,
    ])
    expect(await identities.getHistoricalPrivateKey('a', 1)).toBe('S8')
    const kept = ['P7', 'P8', 'P9', 'P2'].map((publicKey) => identities.findPrivateKey('a', publicKey))
    expect(await Promise.all(kept)).toEqual(['S7', 'S8', 'S9', 'S2'])
  })

  it.each(['public_key', 'private_key', 'key_version'])(
    'restores a pair whose %s is damaged',
    async (name) => {
      await identities.saveKeyPair('a', pairOf(1), synced)
      await identities.saveKeyPair('a', pairOf(3), synced)
      await storage.delete(`user_a_identity_${name}`)
      expect(await identities.getKeyPair('a')).toEqual(pairOf(3))
    },
  )

  it('reads a pair that was stored without a version as version 1', async () => {
    await storage.writeAll({ user_a_identity_public_key: 'P', user_a_identity_private_key: 'S' })
    expect(await identities.getKeyPair('a')).toEqual({ publicKey: 'P', privateKey: 'S', version: 1 })
    expect(await identities.findPrivateKey('a', 'P')).toBe('S')
  })

  it('returns a peer’s latest key, and older ones by version', async () => {
    const peer = (version?: number) => identities.getPeerPublicKey('a', 'p', version)
    // Stored before peers' keys were also kept by version.
    await storage.writeAll({
      user_a_identity_peer_p_public_key: 'K2',
      user_a_identity_peer_p_version: '2',
    })
    expect(await peer(2)).toEqual({ publicKey: 'K2', version: 2 })
    await identities.savePeerPublicKey('a', 'p', { publicKey: 'K3', version: 3 }, { isLatest: true })
    expect(await peer()).toEqual({ publicKey: 'K3', version: 3 })
    expect(await peer(2)).toEqual({ publicKey: 'K2', version: 2 })
    expect(await peer(1)).toBeNull()
    const older = { publicKey: 'K1', version: 1 }
    const newer = { publicKey: 'K4', version: 4 }
    await Promise.all(
      [newer, older].map((key) => identities.savePeerPublicKey('a', 'p', key, { isLatest: true })),
    )
    expect([await peer(), await peer(1)]).toEqual([newer, older])
    expect(await identities.getPeerPublicKey('b', 'p')).toBeNull()
  })
})
