import { describe, expect, it } from 'vitest'
import { AccountContext } from '@/core/context/account_context'
import { DefaultGuard } from '@/core/errors/default_guard'
import { type Result, success } from '@/core/errors/result'
import type { ProfileRefresh } from '@/domain/profile/user_profile_repository'
import { openMemoryAppDatabase } from '@/infrastructure/database/memory_app_database'
import { UserProfileDao } from './user_profile_dao'
import type { ProfileFetch } from './user_profile_fetch'
import { UserProfileRefresh } from './user_profile_refresh'
import type { FetchProfiles } from './user_profile_sources'

const idOf = (name: string) => name.padEnd(36, '-')
const minute = 60_000

/** A request that waits until the test answers it. */
interface Request {
  users: string[]
  fetches: ProfileFetch[]
  /** Answers the request for all of its users except the given ones. */
  answer(open?: string[]): void
}

/**
 * Stores a profile for each name in `ages`, fetched that many milliseconds ago, and creates the refresh that is tested.
 */
async function open(ages: Readonly<Record<string, number>> = {}) {
  const profiles = new UserProfileDao(openMemoryAppDatabase())
  for (const [name, age] of Object.entries(ages)) {
    const rest = { userName: null, bio: null, imageJson: null, updatedAt: 1, isDeleted: false }
    await profiles.upsertProfile({ userId: idOf(name), name, ...rest, fetchedAt: Date.now() - age })
  }
  const requests: Request[] = []
  const fetchProfiles: FetchProfiles = (due) =>
    new Promise((resolve, reject) => {
      const fetches = [...due.values()]
      const users = fetches.map(({ userId }) => userId.replace(/-+$/, ''))
      requests.push({
        users,
        fetches,
        answer(left = []) {
          for (const fetch of fetches) {
            if (left.some((name) => idOf(name) === fetch.userId)) continue
            fetch.outcome = fetch.isWanted() ? 'fetched' : 'dropped'
          }
          if (left.length > 0) reject(new Error('incomplete'))
          else resolve()
        },
      })
    })
  const accounts = { currentUserId: 'me' }
  const refresh = new UserProfileRefresh(
    { chat: fetchProfiles, securityName: fetchProfiles },
    profiles,
    accounts,
    new DefaultGuard({ capture: () => {} }),
  )
  const ask = (
    names: string[],
    { maxAge = 0, isActive = () => true, ...rest }: Partial<ProfileRefresh> = {},
  ) =>
    AccountContext.run('me', () =>
      refresh.refresh(names.map(idOf), { source: 'chat', maxAge, isActive, ...rest }),
    )
  /** Returns the next request as soon as it has been sent. */
  const next = async () => {
    await expect.poll(() => requests, { interval: 1 }).not.toHaveLength(0)
    return requests.shift() as Request
  }
  return { refresh, accounts, requests, ask, next }
}

const outcome = async (result: Promise<Result<void>>) => (await result).ok

describe('UserProfileRefresh', () => {
  it('requests only profiles that are too old, each once, and in batches', async () => {
    const { ask, next, requests } = await open({ recent: minute - 5000, old: minute, ahead: -minute })
    const few = ask(['old', 'recent', 'unknown', 'ahead', 'old'], { maxAge: minute })
    const request = await next()
    expect(request.users).toEqual(['old', 'unknown', 'ahead'])
    request.answer()
    expect(await outcome(few)).toBe(true)
    expect(await outcome(ask(['recent'], { maxAge: minute }))).toBe(true)
    expect(await outcome(ask([]))).toBe(true)
    expect(requests).toEqual([])

    const many = ask(Array.from({ length: 120 }, (_, index) => `u${index}`))
    for (const size of [50, 50, 20]) {
      const { users, answer } = await next()
      expect([users.length, requests.length]).toEqual([size, 0])
      answer()
    }
    expect(await outcome(many)).toBe(true)
  })

  it('combines simultaneous calls into one request, and tells each caller only about their own users', async () => {
    const { ask, next, requests } = await open()
    const first = ask(['a', 'b'])
    const second = ask(['b', 'c'])
    const names = ask(['b'], { source: 'securityName' })
    const sent = [await next(), await next()].sort((one, other) => other.users.length - one.users.length)
    expect(sent.map(({ users }) => users)).toEqual([['a', 'b', 'c'], ['b']])
    const onlyA = ask(['a'])
    sent[0]?.answer(['c'])
    sent[1]?.answer()
    expect(await Promise.all([first, second, names, onlyA].map(outcome))).toEqual([true, false, true, true])
    expect(requests).toEqual([])
  })

  it('continues with the next batch if one fails', async () => {
    const { ask, next } = await open()
    const all = ask(Array.from({ length: 51 }, (_, index) => `u${index}`))
    const request = await next()
    request.answer(['u7'])
    const last = await next()
    last.answer()
    expect([last.users, await outcome(all)]).toEqual([['u50'], false])
  })

  it('requests a profile again for a caller who needs a newer one than the first caller', async () => {
    const { ask, next, requests } = await open({ a: 1000 })
    const content = ask(['a', 'b'], { maxAge: minute })
    const strict = ask(['a'])
    const first = await next()
    expect(first.users).toEqual(['b'])
    first.answer()
    const again = await next()
    expect(again.users).toEqual(['a'])
    again.answer()
    expect(await Promise.all([content, strict].map(outcome))).toEqual([true, true])
    expect(requests).toEqual([])
  })

  it('requests a profile again for a caller who comes after the others have lost interest', async () => {
    const { ask, next } = await open()
    let isInterested = true
    const first = ask(['a'], { isActive: () => isInterested })
    const request = await next()
    isInterested = false
    request.answer()
    const second = ask(['a'])
    const again = await next()
    again.answer()
    expect([again.users, await outcome(first), await outcome(second)]).toEqual([['a'], true, true])
  })

  it('wants an answer as long as one of the callers does', async () => {
    const { refresh, accounts, ask, next, requests } = await open()
    const interest = { first: true, second: true }
    const asked = [
      ask(['a'], { isActive: () => interest.first }),
      ask(['a'], { isActive: () => interest.second }),
    ]
    const request = await next()
    const isWanted = () => request.fetches[0]?.isWanted()
    interest.first = false
    expect(isWanted()).toBe(true)
    interest.second = false
    expect(isWanted()).toBe(false)
    interest.second = true
    accounts.currentUserId = 'other'
    expect(isWanted()).toBe(false)
    accounts.currentUserId = 'me'

    refresh.changed(idOf('a'))
    expect(isWanted()).toBe(false)
    const ofTheChange = ask(['a'])
    const later = await next()
    expect(later.fetches[0]?.isWanted()).toBe(true)
    request.answer()
    expect(await asked[0]).toEqual(success())
    // The caller who is still interested waits for the changed profile, too.
    later.answer()
    expect(await Promise.all([asked[1], ofTheChange])).toEqual([success(), success()])
    expect(requests).toEqual([])
  })
})
