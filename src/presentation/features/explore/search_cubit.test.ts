import { beforeEach, expect, it, vi } from 'vitest'
import { NetworkFailure, ValidationFailure } from '@/core/errors/failure'
import { success } from '@/core/errors/result'
import { HeldOperation } from '@/presentation/shared/testing/held_operation'
import { SearchCubit } from './search_cubit'

const profiles = () => new HeldOperation<string, string | null>()
let service: ReturnType<typeof profiles>
let cubit: SearchCubit

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  service = profiles()
  cubit = new SearchCubit({ getUserIdByUserName: service.call })
  return () => vi.useRealTimers()
})

it('searches only for the last text, after a pause, and drops the search when the field is cleared', async () => {
  for (const text of ['mi', 'min', 'mina ']) void cubit.search(text)
  await vi.advanceTimersByTimeAsync(699)
  expect(service.calls).toEqual([])
  await vi.advanceTimersByTimeAsync(1)
  expect([service.calls, cubit.state]).toEqual([['mina'], { status: 'loading' }])
  void cubit.search('mina2')
  void cubit.search('')
  expect(cubit.state).toEqual({ status: 'initial' })
  await Promise.all([service.answer(success('mina-id')), vi.advanceTimersByTimeAsync(1000)])
  expect([service.calls, cubit.state]).toEqual([['mina'], { status: 'initial' }])
})

it.each([
  [success('mina-id'), { status: 'success', userId: 'mina-id' }],
  [success(null), { status: 'success', userId: null }],
  [
    { ok: false, failure: new ValidationFailure() } as const,
    { status: 'failure', messageKey: 'errors.user_not_found' },
  ],
  [
    { ok: false, failure: new NetworkFailure() } as const,
    { status: 'failure', messageKey: 'errors.network' },
  ],
])('turns the answer %o into the state %o', async (answer, state) => {
  void cubit.search('mina')
  await vi.advanceTimersByTimeAsync(700)
  await Promise.all([service.answer(answer), vi.advanceTimersByTimeAsync(1)])
  expect(cubit.state).toEqual(state)
})
