/*
 * Drives the presence cache with fake requests, settings and events on a fake clock, and checks
 * what its callers would see. Requests stay open until a test answers or fails them, so a live
 * event can be placed between a request and its answer. The clock is moved by hand, because
 * repeated requests are held back and new blocks are protected for 15 seconds.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { NetworkFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import { UserPresenceChangedEvent } from '@/domain/presence/user_presence_changed_event'
import type { UserState } from '@/domain/presence/user_state'
import type { UserSetting } from '@/domain/settings/user_setting'
import type { UserSettingKey } from '@/domain/settings/user_setting_repository'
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

let reads: { userIds: readonly string[]; answer: (changes?: Partial<UserState>) => void; fail: () => void }[]
let settings: Map<string, string>
let changes: number
let cache: PresenceCacheService
/** Simulates a start of the application. */
let start: () => void

beforeEach(() => {
  // The clock starts well past 15,000, because a user without an earlier request counts as read at
  // 0. Near 0, the first refresh would be held back.
  vi.useFakeTimers({ now: 1_000_000 })
  reads = []
  changes = 0
  const call = (_: string, userIds: readonly string[]) =>
    new Promise<Result<UserState[]>>((resolve) => {
      // Whatever users were asked for, the answer speaks of Sara alone.
      const answer = (news = {}) => resolve(success([{ ...stranger, ...news }]))
      reads.push({ userIds, answer, fail: () => resolve(failed(new NetworkFailure())) })
    })
  const publish = (event: object) => {
    if (event instanceof UserPresenceChangedEvent) changes++
  }
  // Created outside `start`, so what one cache has stored is there for the next.
  settings = new Map()
  start = () => {
    const store = {
      get: async ({ accountId, key }: UserSettingKey) => {
        const value = settings.get(key)
        return success(value === undefined ? null : { accountId, key, value })
      },
      upsert: async ({ key, value }: UserSetting) => success(void settings.set(key, value)),
    }
    cache = new PresenceCacheService(
      'me',
      { call },
      { isAvailable: true },
      { publish },
      { now: Date.now },
      store,
    )
  }
  start()
})

/** Reads Sara's state while something else happens. */
async function readDuring(happen: () => void, answer: Partial<UserState>) {
  // The request is registered before `refresh` first waits, so `reads.at(-1)` is this one,
  // provided that Sara is due.
  const reading = cache.refresh(['sara'])
  happen()
  reads.at(-1)?.answer(answer)
  await reading
  return cache.get('sara')
}

it('prefers a live event to the answer to an earlier request', async () => {
  const happen = () => cache.recordPresence('sara', true, 7)
  // The request has number 1 and the event number 2, so the event decides the presence, while
  // `isDeleted` still comes from the answer. The next request has number 3 and wins.
  expect(await readDuring(happen, { isDeleted: true })).toMatchObject({ isOnline: true, isDeleted: true })
  vi.advanceTimersByTime(15_000)
  expect(await readDuring(() => {}, {})).toMatchObject({ isOnline: false, lastSeen: 5 })
})

it('keeps a block that was just reported, even if the next answer contradicts it', async () => {
  cache.recordBlock('hasBlockedMe', 'sara', true)
  expect(cache.get('sara')).toMatchObject({ hasBlockedMe: true, blockVerified: true, presenceKnown: false })
  // This request is newer than the block, so it is the 15 seconds of protection that keep the
  // block.
  expect(await readDuring(() => {}, {})).toMatchObject({ hasBlockedMe: true })
  vi.advanceTimersByTime(15_000)
  expect(await readDuring(() => {}, {})).toMatchObject({ hasBlockedMe: false })
})

it('learns about a block from a refused message, unless something newer is known', () => {
  const hasBlocked = cache.beginBlockCheck('sara')
  expect(hasBlocked()).toBe(true)
  expect(cache.get('sara')?.hasBlockedMe).toBe(true)
  const isStillBlocked = cache.beginBlockCheck('sara')
  cache.recordBlock('hasBlockedMe', 'sara', false)
  // Ends the protection of the reported value, so that the numbers decide: the check has 2, the
  // report 3.
  vi.advanceTimersByTime(15_000)
  expect(isStillBlocked()).toBe(false)
})

it('requests users in groups, and each of them once in 15 seconds at most', async () => {
  const userIds = Array.from({ length: 31 }, (_, index) => `user${index}`)
  // Trimming, removing duplicates and dropping the empty ID leave 31 users, which makes 15 + 15 +
  // 1.
  const first = cache.refresh([' user0', ...userIds, ''])
  const joined = cache.refresh(['user0'])
  expect(reads.map((read) => read.userIds.length)).toEqual([15, 15, 1])
  for (const read of reads) read.answer()
  await Promise.all([first, joined])
  vi.advanceTimersByTime(14_999)
  await cache.refresh(userIds)
  // The delay is 1,000,000 + 15,000 - 1,014,999 = 1.
  expect([reads.length, cache.refreshDelay('user0')]).toEqual([3, 1])
})

it('publishes only changes that are visible on screen', () => {
  cache.recordPresence('sara', true, null)
  // The last-seen time of an online user is dropped, so the 9 changes nothing here.
  cache.recordPresence('sara', true, 9)
  expect(changes).toBe(1)
  cache.recordPresence('sara', false, 9)
  cache.recordPresence('sara', false, 9)
  cache.recordPresence('sara', false, 10)
  expect(changes).toBe(3)
})

it('remembers a block after a restart if the service does not answer, and repeats the request until it does', async () => {
  expect(await readDuring(() => {}, { iBlockedPeer: true })).toMatchObject({ iBlockedPeer: true })
  // Lets the block reach the settings first, since a disposed cache no longer writes.
  await vi.advanceTimersByTimeAsync(0)
  cache.dispose()
  start()
  await vi.advanceTimersByTimeAsync(0)
  void cache.refresh(['sara'])
  reads.at(-1)?.fail()
  await vi.advanceTimersByTimeAsync(0)
  expect(cache.get('sara')).toMatchObject({ iBlockedPeer: true, presenceKnown: false })
  expect(reads).toHaveLength(2)
  await vi.advanceTimersByTimeAsync(15_000)
  expect(reads).toHaveLength(3)
  reads.at(-1)?.answer()
  // Longer than the longest pause of 300,000, so a retry that was still scheduled would show up as
  // a fourth request.
  await vi.advanceTimersByTimeAsync(600_000)
  expect([cache.get('sara')?.iBlockedPeer, reads.length]).toEqual([false, 3])
})

it('shows nobody as online while there is no connection', async () => {
  cache.recordPresence('sara', true, null)
  cache.setConnected(false)
  expect(cache.get('sara')?.isOnline ?? false).toBe(false)
  expect((await readDuring(() => {}, { isOnline: true }))?.presenceKnown).toBe(false)
  cache.setConnected(true)
  // Reconnecting does not bring the old presence back; it takes a new event.
  cache.recordPresence('sara', true, null)
  expect(cache.get('sara')?.isOnline).toBe(true)
})
