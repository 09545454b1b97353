import { beforeEach, describe, expect, it, vi } from 'vitest'
import { DomainEventBus } from '@/application/events/domain_event_bus'
import { AccountContext } from '@/core/context/account_context'
import { NetworkFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import type { E2eKeyPair } from '@/domain/keys/e2e_key_pair'
import { IdentityRepository } from '@/domain/keys/identity_repository'
import { MyKeyRotatedDomainEvent } from '@/domain/keys/my_key_rotated_domain_event'
import { PeerKeyUpdatedDomainEvent } from '@/domain/keys/peer_key_updated_domain_event'
import type { PublicKeyRecord } from '@/domain/keys/public_key_record'
import type { RemoteIdentity } from '@/domain/keys/remote_identity'
import { E2eeKeyStore } from './e2ee_key_store'

const keyOf = (version: number): PublicKeyRecord => ({ publicKey: `public ${version}`, version })
const pairOf = (version: number): E2eKeyPair => ({ ...keyOf(version), privateKey: `private ${version}` })

/** Fakes the keys of the device and the service, with one peer. Answers can be held back and released in any order. */
class Identities extends IdentityRepository {
  pair: E2eKeyPair | null = pairOf(1)
  identity: RemoteIdentity | null = { version: 1, backup: null }
  readonly stored = new Map<number, PublicKeyRecord>()
  /** The version of the peer's newest key at the service. */
  newest = 1
  isOnline = true
  calls: string[] = []
  private held: { name: string; release: () => void }[] | null = null

  holdBack() {
    this.held = []
  }

  /** Lets the first waiting call of this name continue, or the last one. */
  async release(name: string, which: 'first' | 'last' = 'first') {
    const waiting = this.held?.filter((call) => call.name === name) ?? []
    const call = waiting.at(which === 'first' ? 0 : -1)
    expect(call, `${name} is waiting`).toBeDefined()
    this.held = this.held?.filter((other) => other !== call) ?? null
    call?.release()
    await settle()
  }

  getLocalKeyPair = () => this.answer('pair', () => this.pair)
  getHistoricalPrivateKey = (_: string, version: number) =>
    this.answer(`private ${version}`, () => (version < 3 ? `private ${version}` : null))
  getRemoteIdentity = () => this.ask('identity', () => this.identity)
  getLocalPeerPublicKey = (_: string, __: string, version?: number) =>
    this.answer(`stored ${version ?? 'latest'}`, () => {
      const latest = Math.max(0, ...this.stored.keys())
      return this.stored.get(version ?? latest) ?? null
    })
  getRemotePublicKey = (_: string, version?: number) =>
    this.ask(`fetch ${version ?? 'latest'}`, () => keyOf(Math.min(version ?? this.newest, this.newest)))
  findPrivateKey = (_: string, publicKey: string) =>
    this.answer(`private for ${publicKey}`, () => (publicKey === 'public 5' ? 'private 5' : null))
  savePeerPublicKey = (_: string, __: string, key: PublicKeyRecord) =>
    this.answer(`save ${key.version}`, () => {
      this.stored.set(key.version, key)
    })

  saveLocalKeyPair = unused
  keepPrivateKey = unused
  getSyncStatus = unused
  updateSyncStatus = unused
  createUserIdentity = unused
  changeKey = unused
  updateEncryptedPrivateKey = unused

  private async ask<T>(name: string, read: () => T): Promise<Result<T>> {
    const account = AccountContext.currentId
    const answer = await this.answer(name, read)
    expect(AccountContext.currentId).toBe(account)
    return this.isOnline ? answer : failed(new NetworkFailure())
  }

  /** Reads the value when the call arrives, even if the answer is held back. */
  private async answer<T>(name: string, read: () => T): Promise<Result<T>> {
    this.calls.push(name)
    const value = read()
    if (this.held) await new Promise<void>((release) => this.held?.push({ name, release }))
    return success(value)
  }
}

function unused(): never {
  throw new Error('Not for the key store')
}

const settle = () => new Promise((resolve) => setTimeout(resolve))
const answerOf = async <T>(result: Promise<Result<T>>) => {
  const answer = await result
  return answer.ok ? answer.value : (answer.failure.detail ?? answer.failure.messageKey)
}

let identities: Identities
let events: DomainEventBus
let keys: E2eeKeyStore

beforeEach(() => {
  identities = new Identities()
  events = new DomainEventBus()
  keys = new E2eeKeyStore(identities, events)
})

describe('own keys', () => {
  it('are loaded once for simultaneous callers, but a missing pair is looked up again', async () => {
    identities.pair = null
    expect(await answerOf(keys.requireMyKeyPair('me'))).toBe('Local key pair not found.')
    identities.pair = pairOf(1)
    expect(await Promise.all([keys.myKeyVersion('me'), keys.myPrivateKey('me')])).toEqual([
      success(1),
      success('private 1'),
    ])
    await keys.myKeyPair('me')
    expect(identities.calls).toEqual(['pair', 'pair'])
  })

  it('include the private keys of earlier versions', async () => {
    identities.pair = pairOf(4)
    expect(await answerOf(keys.myPrivateKey('me', 4))).toBe('private 4')
    expect(await answerOf(keys.myPrivateKey('me', 2))).toBe('private 2')
    expect(await answerOf(keys.myPrivateKey('me', 2))).toBe('private 2')
    expect(identities.calls).toEqual(['pair', 'private 2'])
  })

  it('are found with the help of the service if the device does not know their version', async () => {
    identities.newest = 5
    expect(await answerOf(keys.myPrivateKey('me', 5, { localOnly: true }))).toBe('errors.crypto.key_mismatch')
    expect(identities.calls).not.toContain('fetch 5')
    expect(await answerOf(keys.myPrivateKey('me', 5))).toBe('private 5')
    expect(await answerOf(keys.myPrivateKey('me', 3))).toBe('errors.crypto.key_mismatch')
    identities.calls = []
    expect(await answerOf(keys.myPrivateKey('me', 3))).toBe('errors.crypto.key_mismatch')
    identities.isOnline = false
    expect(await answerOf(keys.myPrivateKey('me', 4))).toBe('errors.network')
    expect(identities.calls).toEqual(['private 4', 'fetch 4'])
  })

  it('are loaded again after a key change, and answers from before the change do not replace them', async () => {
    await keys.myKeyPair('me')
    identities.pair = pairOf(2)
    events.publish(new MyKeyRotatedDomainEvent('me'))
    await settle()
    identities.holdBack()
    const overtaken = keys.myKeyVersion('me')
    const identity = keys.remoteIdentity('me')
    identities.pair = pairOf(3)
    identities.identity = { version: 3, backup: null }
    events.publish(new MyKeyRotatedDomainEvent('me'))
    await settle()
    const current = keys.myKeyVersion('me')
    await identities.release('pair', 'last')
    await identities.release('pair')
    await identities.release('identity')
    expect([await overtaken, await current]).toEqual([success(2), success(3)])
    expect(await identity).toEqual(success({ version: 1, backup: null }))
    expect(await answerOf(keys.myKeyVersion('me'))).toBe(3)
    expect(await answerOf(keys.myPrivateKey('me', 1))).toBe('private 1')

    const renewed = keys.remoteIdentity('me')
    await identities.release('identity')
    expect(await answerOf(renewed)).toEqual({ version: 3, backup: null })
  })

  it('are not requested again if the service has none, but are if it did not answer', async () => {
    identities.isOnline = false
    expect(await answerOf(keys.remoteIdentity('me'))).toBe('errors.network')
    identities.isOnline = true
    identities.identity = null
    expect(await answerOf(keys.remoteIdentity('me'))).toBeNull()
    identities.identity = { version: 1, backup: null }
    expect(await answerOf(keys.remoteIdentity('me'))).toBeNull()
    expect(await answerOf(keys.remoteIdentity('me', { forceRefresh: true }))).toEqual(identities.identity)
  })
})

describe('keys of peers', () => {
  it('are looked up on the device, then requested from the service and stored', async () => {
    expect(await answerOf(keys.peerLatest('me', 'peer', { localOnly: true }))).toBe(
      'Local peer key not found.',
    )
    expect(await Promise.all([1, 2].map(() => answerOf(keys.peerLatest('me', 'peer'))))).toEqual([
      keyOf(1),
      keyOf(1),
    ])
    await keys.peerLatest('me', 'peer')
    expect(identities.calls).toEqual(['stored latest', 'stored latest', 'fetch latest', 'save 1'])
    expect(await answerOf(keys.peerLatest('other account', 'peer', { localOnly: true }))).toEqual(keyOf(1))
  })

  it('that were requested by their version are never taken for the latest key', async () => {
    identities.stored.set(1, keyOf(1))
    identities.stored.set(2, keyOf(2))
    expect(await answerOf(keys.peerPublicKeyAtVersion('me', 'peer', 1))).toBe('public 1')
    expect(await answerOf(keys.peerLatest('me', 'peer'))).toEqual(keyOf(2))
    expect(await answerOf(keys.peerPublicKeyAtVersion('me', 'peer', 3, { localOnly: true }))).toBe(
      'Local peer key version not found.',
    )
    // The service does not have this version, and answers with its newest key.
    expect(await answerOf(keys.peerPublicKeyAtVersion('me', 'peer', 3))).toBe(
      'Peer public key version 3 is not available.',
    )
  })

  it('are requested only once a minute while the service lacks a version that a message has named', async () => {
    vi.useFakeTimers({ toFake: ['performance'] })
    const ensure = async (version: number, options?: { fetchWhenUnknown: boolean }) => {
      identities.calls = []
      const fetched = await answerOf(keys.ensurePeerVersionAtLeast('me', 'peer', version, options))
      return [fetched, identities.calls.includes('fetch latest')]
    }
    identities.newest = 2
    expect(await ensure(3)).toEqual([null, false])
    expect(await ensure(3, { fetchWhenUnknown: true })).toEqual([keyOf(2), true])
    expect(await ensure(3)).toEqual([null, false])
    identities.newest = 3
    vi.advanceTimersByTime(60_000)
    expect(await ensure(3)).toEqual([keyOf(3), true])
    expect(await ensure(1_000)).toEqual([keyOf(3), true])
    identities.newest = 4
    expect(await ensure(4)).toEqual([keyOf(4), true])
    expect(await ensure(3)).toEqual([null, false])
    expect(await ensure(0)).toEqual([null, false])
    vi.useRealTimers()
  })

  it('are requested again if a newer version is named during a request', async () => {
    identities.stored.set(1, keyOf(1))
    await keys.peerLatest('me', 'peer')
    identities.holdBack()
    identities.newest = 2
    const second = keys.ensurePeerVersionAtLeast('me', 'peer', 2)
    await settle()
    identities.newest = 3
    const third = keys.ensurePeerVersionAtLeast('me', 'peer', 3)
    await settle()
    await identities.release('fetch latest')
    await identities.release('save 2')
    expect(await answerOf(second)).toEqual(keyOf(2))
    const latest = keys.peerLatest('me', 'peer')
    await identities.release('fetch latest')
    await identities.release('save 3')
    expect([await answerOf(third), await answerOf(latest)]).toEqual([keyOf(3), keyOf(3)])
  })

  it('are not replaced by an outdated key that arrives late', async () => {
    identities.stored.set(1, keyOf(1))
    identities.holdBack()
    const late = keys.peerLatest('me', 'peer')
    await settle()
    identities.stored.set(2, keyOf(2))
    events.publish(new PeerKeyUpdatedDomainEvent('me', 'peer', 2))
    await settle()
    await identities.release('stored latest')
    expect(await answerOf(late)).toEqual(keyOf(1))
    const current = keys.peerLatest('me', 'peer')
    await identities.release('stored latest')
    expect(await answerOf(current)).toEqual(keyOf(2))
  })

  it('are dropped at a sign-out, and so are answers that arrive later', async () => {
    identities.holdBack()
    const late = keys.peerLatest('me', 'peer', { forceRefresh: true })
    await settle()
    keys.clearAccount('me')
    await identities.release('fetch latest')
    await identities.release('save 1')
    expect(await answerOf(late)).toEqual(keyOf(1))
    identities.stored.clear()
    const next = keys.peerLatest('me', 'peer', { localOnly: true })
    await identities.release('stored latest')
    expect(await answerOf(next)).toBe('Local peer key not found.')
  })
})
