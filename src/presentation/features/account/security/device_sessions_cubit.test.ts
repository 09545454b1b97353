import { Subject } from 'rxjs'
import { describe, expect, it } from 'vitest'
import { NetworkFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import type { DeviceSession, DeviceSessionPage } from '@/domain/account/device_session'
import { UserAccount } from '@/domain/account/user_account'
import { DeviceSessionsCubit } from './device_sessions_cubit'

const session = (id: string): DeviceSession => ({
  id,
  loginId: `login ${id}`,
  clientApp: 'mobile',
  platform: 'Android',
  deviceName: 'Phone',
  osVersion: '16',
  lastLoginAtUtc: new Date(0),
  isCurrent: false,
})
const page = (nextCursor: string | null, ...ids: string[]): Result<DeviceSessionPage> =>
  success({ items: ids.map(session), nextCursor })

/** A cubit whose requests wait until the test answers them. */
function openPage() {
  const users = new Subject<UserAccount | null>()
  const lists: ((page: Result<DeviceSessionPage>) => void)[] = []
  const revocations: ((finished: Result<boolean>) => void)[] = []
  const cubit = new DeviceSessionsCubit(
    'me',
    { currentUserStream: users },
    { list: () => new Promise((answer) => lists.push(answer)) },
    { call: () => new Promise((answer) => revocations.push(answer)) },
  )
  const ids = () => cubit.state.sessions.map(({ id }) => id)
  return { cubit, users, lists, revocations, ids }
}

describe('DeviceSessionsCubit', () => {
  it('adds pages, signs one session out and keeps the rest when a request fails', async () => {
    const { cubit, lists, revocations, ids } = openPage()
    let request = cubit.load()
    cubit.load()
    expect(lists).toHaveLength(1)
    lists.shift()?.(page('next', 'a', 'b'))
    await request

    request = cubit.load({ more: true })
    lists.shift()?.(page(null, 'c'))
    await request
    await cubit.load({ more: true })
    expect([ids(), lists.length]).toEqual([['a', 'b', 'c'], 0])

    request = cubit.revoke(session('b'))
    expect(cubit.state.revokingId).toBe('b')
    revocations.shift()?.(success(false))
    await request
    expect([ids(), cubit.state.revocationPending]).toEqual([['a', 'c'], true])

    request = cubit.load()
    lists.shift()?.(failed(new NetworkFailure()))
    await request
    expect([ids(), cubit.state.errorKey, cubit.state.revocationPending]).toEqual([
      ['a', 'c'],
      'errors.network',
      false,
    ])
  })

  it('shows no sessions any more once another account is on screen', async () => {
    const { cubit, users, lists, ids } = openPage()
    const request = cubit.load()
    users.next(new UserAccount('me', '+98'))
    expect(cubit.state.isLoading).toBe(true)
    users.next(new UserAccount('other', '+98'))
    lists.shift()?.(page(null, 'a'))
    await request
    await cubit.load()
    expect([ids(), cubit.state.accountChanged, lists.length]).toEqual([[], true, 0])
  })
})
