import { Subject } from 'rxjs'
import { expect, it } from 'vitest'
import { StorageFailure } from '@/core/errors/failure'
import { failed, success } from '@/core/errors/result'
import { UserAccount } from '@/domain/account/user_account'
import { guideNotBegun } from '@/domain/guidance/app_guide'
import { HeldOperation } from '@/presentation/shared/testing/held_operation'
import { AppGuideCubit } from './app_guide_cubit'

/** Opens the guides of the account "me". Saving waits until the test answers it. */
function open() {
  const users = new Subject<UserAccount | null>()
  const accounts = { currentUserId: 'me', currentUserStream: users }
  const save = new HeldOperation<string, void>()
  const cubit = new AppGuideCubit(accounts, { load: { call: async () => success(guideNotBegun) }, save })
  const begun: string[] = []
  cubit.effects.subscribe((guide) => begun.push(guide))
  const switchTo = (userId: string) => {
    accounts.currentUserId = userId
    users.next(new UserAccount(userId, '+98'))
  }
  return { cubit, save, begun, switchTo }
}

const soon = () => new Promise((resolve) => setTimeout(resolve))

it('advances by one step even if the same step is completed twice, and only after the progress is saved', async () => {
  const { cubit, save } = open()
  await cubit.open('home')
  for (const _ of [1, 2]) void cubit.advance('home', 0)
  await soon()
  expect(cubit.state.progress.home?.step).toBe(0)
  await save.answer(success())
  expect(cubit.state.progress.home).toMatchObject({ step: 1, completed: false })
  void cubit.advance('home', 1)
  await soon()
  await save.answer(success())
  expect(cubit.state.progress.home).toMatchObject({ step: 2, completed: true })
  expect(save.calls).toHaveLength(2)
})

it('keeps the old progress if the new one cannot be saved, and saves it on a retry', async () => {
  const { cubit, save } = open()
  await cubit.open('home')
  void cubit.dismiss('home', 0)
  await soon()
  await save.answer(failed(new StorageFailure()))
  expect(cubit.state).toMatchObject({
    progress: { home: guideNotBegun },
    failure: { guide: 'home', errorKey: 'errors.storage' },
  })
  cubit.retry()
  await soon()
  await save.answer(success())
  expect(cubit.state).toMatchObject({ progress: { home: { step: 0, dismissed: true } }, failure: null })
})

it('announces a guide that starts again once its progress has been reset', async () => {
  const { cubit, save, begun } = open()
  void cubit.open('settings')
  void cubit.replay('chats')
  await soon()
  expect(begun).toEqual([])
  await save.answer(success())
  expect(begun).toEqual(['chats'])
  expect(cubit.state).toMatchObject({
    beginning: null,
    requested: 'chats',
    progress: { chats: guideNotBegun },
  })
})

it('forgets the progress of an account after a switch, and ignores the work that was running for it', async () => {
  const { cubit, save, begun, switchTo } = open()
  await cubit.open('home')
  void cubit.replay('chats')
  await soon()
  switchTo('other')
  await save.answer(success())
  expect(cubit.state).toMatchObject({ progress: {}, beginning: null, requested: null })
  expect(begun).toEqual([])
  await cubit.open('home')
  expect(cubit.state.progress.home).toEqual(guideNotBegun)
})
