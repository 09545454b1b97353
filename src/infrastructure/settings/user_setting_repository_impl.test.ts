/*
 * Exercises UserSettingRepositoryImpl with a real UserSettingDao and DefaultGuard on an in-memory
 * database. The calls build on each other, so their order matters: later expectations rely on what
 * earlier ones stored or deleted. Failures come back as results instead of rejections, and the
 * guard reports where each one arose.
 */
import { expect, it } from 'vitest'
import { DefaultGuard } from '@/core/errors/default_guard'
import { success } from '@/core/errors/result'
import type { UserSetting } from '@/domain/settings/user_setting'
import { openMemoryAppDatabase } from '@/infrastructure/database/memory_app_database'
import { UserSettingDao } from './user_setting_dao'
import { UserSettingRepositoryImpl } from './user_setting_repository_impl'

it('keeps the settings of accounts apart, and returns a failure for an invalid one', async () => {
  const reported: string[] = []
  const settings = new UserSettingRepositoryImpl(
    new UserSettingDao(openMemoryAppDatabase()),
    new DefaultGuard({ capture: (_, origin) => reported.push(origin) }),
  )
  const mine = { accountId: 'sara', key: 'chat.scroll_offset.42', value: '123.40' }
  const theirs = { ...mine, accountId: 'omid' }

  const saved: UserSetting[] = []
  settings.saved.subscribe((setting) => saved.push(setting))
  expect(await settings.get(mine)).toEqual(success(null))
  await settings.upsert(mine)
  await settings.upsert(theirs)
  // The refused write must not reach `saved`, which the next expectation checks by finding only
  // the two valid settings there.
  expect(await settings.upsert({ ...mine, value: '' })).toMatchObject({ ok: false })
  expect([await settings.get(mine), saved]).toEqual([success(mine), [mine, theirs]])
  expect(await settings.getByKeyPrefix('chat.scroll_offset.')).toEqual(success([mine, theirs]))

  // A single setting of another account refuses the whole batch before anything is deleted. That
  // is why the next call can still delete one.
  expect(await settings.deleteBatchIfUnchanged('sara', [mine, theirs])).toMatchObject({ ok: false })
  expect(await settings.deleteBatchIfUnchanged('sara', [mine])).toEqual(success(1))
  // The setting is gone by now. Deleting it again still counts as a success.
  expect(await settings.delete(mine)).toEqual(success())
  expect(await settings.get(theirs)).toEqual(success(theirs))
  expect(reported).toEqual([
    'Guard:UserSettingRepository.upsert',
    'Guard:UserSettingRepository.deleteBatchIfUnchanged',
  ])
})
