import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { type Failure, ForbiddenFailure, NetworkFailure } from '@/core/errors/failure'
import { failed, success } from '@/core/errors/result'
import { WorkspaceNamesCubit } from './workspace_names_cubit'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('keeps known names when others cannot be loaded, and retries if the reason may pass', async () => {
  let failure: Failure | null = null
  const asked: string[] = []
  const call = async (_: string, { userIds }: { userIds: readonly string[] }) => {
    asked.push(userIds.join())
    return failure ? failed(failure) : success(new Map(userIds.map((userId) => [userId, userId])))
  }
  const cubit = new WorkspaceNamesCubit({ call }, { accountId: 'me', categoryId: 'c' })
  const known = () => [...cubit.state.names.keys()].join()
  cubit.show(new Set(['a', 'b']))
  await vi.advanceTimersByTimeAsync(300)
  failure = new NetworkFailure()
  cubit.show(new Set(['b', 'c']))
  await vi.advanceTimersByTimeAsync(300)
  expect([known(), cubit.state.hasFailure]).toEqual(['a,b', true])
  failure = null
  await vi.advanceTimersByTimeAsync(3000)
  expect([known(), cubit.state.hasFailure]).toEqual(['a,b,c', false])
  failure = new ForbiddenFailure()
  cubit.show(new Set(['d']))
  await vi.advanceTimersByTimeAsync(600_000)
  expect(asked).toEqual(['a,b', 'c', 'c', 'd'])
  cubit.close()
})
