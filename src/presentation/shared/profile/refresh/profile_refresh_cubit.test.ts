import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { NetworkFailure } from '@/core/errors/failure'
import { failed, success } from '@/core/errors/result'
import { ProfileRefreshCubit } from './profile_refresh_cubit'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('asks again after a failure, for as long as the same people are on screen', async () => {
  const call = vi.fn().mockResolvedValue(failed(new NetworkFailure()))
  const options = { accountId: 'me', maxAge: 0, includeSecurityNames: false }
  const cubit = new ProfileRefreshCubit({ call }, options)
  const asked = () => call.mock.calls.map(([, { userIds }]) => userIds.join())
  cubit.show(new Set(['a']))
  await vi.advanceTimersByTimeAsync(10_000)
  expect(asked()).toEqual(['a', 'a', 'a'])
  cubit.show(new Set())
  await vi.advanceTimersByTimeAsync(60_000)
  cubit.show(new Set(['b']))
  await vi.advanceTimersByTimeAsync(1000)
  call.mockResolvedValue(success())
  await vi.advanceTimersByTimeAsync(60_000)
  expect(asked()).toEqual(['a', 'a', 'a', 'b', 'b'])
  cubit.close()
})
