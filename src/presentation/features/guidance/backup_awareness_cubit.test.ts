import { Subject } from 'rxjs'
import { expect, it } from 'vitest'
import { StorageFailure } from '@/core/errors/failure'
import { failed, success } from '@/core/errors/result'
import { HeldOperation } from '@/presentation/shared/testing/held_operation'
import { BackupAwarenessCubit } from './backup_awareness_cubit'

it('follows the stored value, and ignores outdated, failed and empty answers', async () => {
  const read = new HeldOperation<string, boolean | null>()
  const changes = new Subject<string>()
  const record = () => changes.next('me')
  const cubit = new BackupAwarenessCubit('me', { hasKeyBackup: read.call, changes })
  record()
  await read.answer(success(false))
  expect(cubit.state).toBeNull()
  await read.answer(success(true))
  for (const answer of [failed(new StorageFailure()), success(null)]) {
    record()
    await read.answer(answer)
    expect(cubit.state).toBe(true)
  }
  record()
  await read.answer(success(false))
  expect(cubit.state).toBe(false)
})
