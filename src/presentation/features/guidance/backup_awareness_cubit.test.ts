import { Subject } from 'rxjs'
import { expect, it } from 'vitest'
import { StorageFailure } from '@/core/errors/failure'
import { failed, success } from '@/core/errors/result'
import type { UserSetting } from '@/domain/settings/user_setting'
import { HeldOperation } from '@/presentation/shared/testing/held_operation'
import { BackupAwarenessCubit } from './backup_awareness_cubit'

it('follows what is recorded; neither an overtaken answer nor a missing one counts', async () => {
  const read = new HeldOperation<string, boolean | null>()
  const saved = new Subject<UserSetting>()
  const record = () => saved.next({ accountId: 'me', key: 'security.e2ee.has_backup', value: '' })
  const cubit = new BackupAwarenessCubit('me', read, { saved })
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
