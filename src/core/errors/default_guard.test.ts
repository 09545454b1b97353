import { beforeEach, expect, it, vi } from 'vitest'
import { ValidationException } from '@/core/exceptions/server_exception'
import { DefaultGuard } from './default_guard'
import { StorageFailure, ValidationFailure } from './failure'
import { failed, success } from './result'

const capture = vi.fn()
const guard = new DefaultGuard({ capture })
const taken = new ValidationException('chat.username.taken')
const fail = () => Promise.reject(taken)

beforeEach(() => capture.mockClear())

it('returns the value, or reports the error under the name of the operation and returns a failure', async () => {
  expect(await guard.runAsync(async () => 1)).toEqual(success(1))
  expect(capture).not.toHaveBeenCalled()

  const result = await guard.runAsync(fail, { context: 'ProfileRepository.save' })
  expect(result).toEqual(
    failed(new ValidationFailure('errors.user_name_taken', undefined, 'chat.username.taken')),
  )
  expect(capture).toHaveBeenCalledExactlyOnceWith(taken, 'Guard:ProfileRepository.save')
  expect(await guard.runAsync(fail, { onError: () => new StorageFailure() })).toEqual(
    failed(new StorageFailure()),
  )
})

it('catches errors that are thrown synchronously', async () => {
  const result = await guard.runAsync(() => {
    throw new TypeError('broken')
  })
  expect(result).toMatchObject({ ok: false, failure: { name: 'UnknownFailure' } })
})

it('throws the same error again in observe, and none in runBoundary', async () => {
  await expect(guard.observe(fail, 'TokenRepository.getTokens')).rejects.toBe(taken)
  await guard.runBoundary(fail, 'SyncService.wake')
  expect(capture.mock.calls).toEqual([
    [taken, 'Guard:TokenRepository.getTokens'],
    [taken, 'Guard:SyncService.wake'],
  ])
})
