import { beforeEach, expect, it, vi } from 'vitest'
import { type Result, success } from '@/core/errors/result'
import { UserPresenceChangedEvent } from '@/domain/presence/user_presence_changed_event'
import type { UserState } from '@/domain/presence/user_state'
import { PresenceCacheService } from './presence_cache_service'

const stranger: UserState = {
  userId: 'sara',
  isOnline: false,
  lastSeen: 5,
  hasBlockedMe: false,
  iBlockedPeer: false,
  isDeleted: false,
  keyVersion: null,
  blockVerified: true,
  presenceKnown: true,
}

let reads: { userIds: readonly string[]; answer: (changes?: Partial<UserState>) => void }[]
let changes: number
let cache: PresenceCacheService

beforeEach(() => {
  vi.useFakeTimers({ now: 1_000_000 })
  reads = []
  changes = 0
  const call = (_: string, userIds: readonly string[]) =>
    new Promise<Result<UserState[]>>((resolve) => {
      const answer = (news = {}) => resolve(success([{ ...stranger, ...news }]))
      reads.push({ userIds, answer })
    })
  const publish = (event: object) => {
    if (event instanceof UserPresenceChangedEvent) changes++
  }
  cache = new PresenceCacheService('me', { call }, { isAvailable: true }, { publish }, { now: Date.now })
})

/** Reads Sara's state while something else happens. */
async function readDuring(happen: () => void, answer: Partial<UserState>) {
  const reading = cache.refresh(['sara'])
  happen()
  reads.at(-1)?.answer(answer)
  await reading
  return cache.get('sara')
}

it('prefers live news to an answer that was asked for before', async () => {
  const happen = () => cache.recordPresence('sara', true, 7)
  expect(await readDuring(happen, { isDeleted: true })).toMatchObject({ isOnline: true, isDeleted: true })
  vi.advanceTimersByTime(15_000)
  expect(await readDuring(() => {}, {})).toMatchObject({ isOnline: false, lastSeen: 5 })
})

it('holds on to a block that was just told', async () => {
  cache.recordBlock('hasBlockedMe', 'sara', true)
  expect(cache.get('sara')).toMatchObject({ hasBlockedMe: true, blockVerified: true, presenceKnown: false })
  expect(await readDuring(() => {}, {})).toMatchObject({ hasBlockedMe: true })
  vi.advanceTimersByTime(15_000)
  expect(await readDuring(() => {}, {})).toMatchObject({ hasBlockedMe: false })
})

it('learns from a refused message, unless something newer is known', () => {
  const hasBlocked = cache.beginBlockCheck('sara')
  expect(hasBlocked()).toBe(true)
  expect(cache.get('sara')?.hasBlockedMe).toBe(true)
  const isStillBlocked = cache.beginBlockCheck('sara')
  cache.recordBlock('hasBlockedMe', 'sara', false)
  vi.advanceTimersByTime(15_000)
  expect(isStillBlocked()).toBe(false)
})

it('reads each user once in a while, in groups', async () => {
  const userIds = Array.from({ length: 31 }, (_, index) => `user${index}`)
  const first = cache.refresh([' user0', ...userIds, ''])
  const joined = cache.refresh(['user0'])
  expect(reads.map((read) => read.userIds.length)).toEqual([15, 15, 1])
  for (const read of reads) read.answer()
  await Promise.all([first, joined])
  vi.advanceTimersByTime(14_999)
  await cache.refresh(userIds)
  expect([reads.length, cache.refreshDelay('user0')]).toEqual([3, 1])
})

it('tells of what can be seen only', () => {
  cache.recordPresence('sara', true, null)
  cache.recordPresence('sara', true, 9)
  expect(changes).toBe(1)
  cache.recordPresence('sara', false, 9)
  cache.recordPresence('sara', false, 9)
  cache.recordPresence('sara', false, 10)
  expect(changes).toBe(3)
})
