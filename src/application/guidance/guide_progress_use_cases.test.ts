import { expect, it } from 'vitest'
import { StorageFailure } from '@/core/errors/failure'
import { failed, success } from '@/core/errors/result'
import type { UserSetting } from '@/domain/settings/user_setting'
import { LoadGuideProgressUseCase, SaveGuideProgressUseCase } from './guide_progress_use_cases'

const open = { dismissed: false, completed: false }

it.each([
  ['conversation', { step: 0, stepId: 'conversation.voice', ...open }, 3],
  ['home', { step: 1, ...open }, 1],
  ['home', { step: 2, stepId: null, ...open }, 2],
  ['home', { step: 1, stepId: 'home.workspace', ...open }, 2],
  ['chats', { step: 1, stepId: 'home.workspace', ...open }, null],
  ['chats', { step: -1, ...open }, null],
  ['chats', { step: 0, stepId: null, dismissed: 'no', completed: false }, null],
  ['chats', 'not an object', null],
] as const)('finds the next step of "%s" from the stored progress: %j', async (guide, stored, step) => {
  const settings = {
    get: async ({ accountId, key }: { accountId: string; key: string }) =>
      success(key === `guidance.v1.${guide}` ? { accountId, key, value: JSON.stringify(stored) } : null),
  }
  const loaded = await new LoadGuideProgressUseCase(settings).call('me', guide)
  expect(loaded).toEqual(step === null ? failed(new StorageFailure()) : success({ step, ...open }))
})

it('stores the name of the next step together with its index', async () => {
  const saved: UserSetting[] = []
  const settings = {
    upsert: async (setting: UserSetting) => {
      saved.push(setting)
      return success()
    },
  }
  const save = new SaveGuideProgressUseCase(settings)
  await save.call('me', { guide: 'home', progress: { step: 1, ...open } })
  await save.call('me', { guide: 'home', progress: { step: 2, dismissed: false, completed: true } })
  expect(saved).toEqual([
    {
      accountId: 'me',
      key: 'guidance.v1.home',
      value: '{"step":1,"stepId":"home.menu","dismissed":false,"completed":false}',
    },
    {
      accountId: 'me',
      key: 'guidance.v1.home',
      value: '{"step":2,"stepId":null,"dismissed":false,"completed":true}',
    },
  ])
})
