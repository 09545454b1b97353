import { expect, it } from 'vitest'
import { MemorySecureStorage } from '@/platform/secure_storage/memory_secure_storage'
import { PushRegistrationStore } from './push_registration_store'

const open = () => new PushRegistrationStore(new MemorySecureStorage())

it('keeps a registration for as long as the sign-in lasts', async () => {
  const store = open()
  const first = await store.registration('me', 'phone', 'session 1')
  expect(first).toMatchObject({ revision: 1, generation: 1 })
  expect(await store.registration('me', 'phone', 'session 1')).toEqual(first)
  // Without the id of a session, the registration stays the same.
  expect(await store.registration('me', 'phone', null)).toEqual(first)
  const next = await store.registration('me', 'phone', 'session 2')
  expect(next).toMatchObject({ revision: 1, generation: 2, installationId: first.installationId })
  expect(next.registrationVersion).not.toBe(first.registrationVersion)
  expect(next.revocationSecret).not.toBe(first.revocationSecret)
})

it('registers again if the push identifier has changed since', async () => {
  const store = open()
  const early = await store.registration('me', 'phone', null)
  const moved = await store.registration('me', 'new phone', null)
  expect(moved.revision).toBe(2)
  await store.confirmed('me', early)
  expect(await store.needsRegistration('me', moved)).toBe(true)
  await store.confirmed('me', moved)
  expect(await store.needsRegistration('me', moved)).toBe(false)
})

it('revokes each registration once, unless a later one has replaced it', async () => {
  const store = open()
  const left = await store.registration('me', 'phone', null)
  const other = await store.registration('other', 'phone', null)
  for (const _ of 'ab') await store.keepOnly([])
  const waiting = async () => (await store.pending()).map(({ version }) => version)
  expect(await waiting()).toEqual([left.registrationVersion, other.registrationVersion])

  await store.confirmed('me', left)
  expect(await waiting()).toHaveLength(2)
  await store.confirmed('me', await store.registration('me', 'phone', null))
  expect(await waiting()).toEqual([other.registrationVersion])
  await store.complete(other.registrationVersion)
  expect(await waiting()).toEqual([])
})
