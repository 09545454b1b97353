import { expect, it } from 'vitest'
import { NetworkFailure, StorageFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import type { ProfileOnboardingStep } from '@/domain/profile/profile_onboarding'
import { ProfileOnboardingCubit } from './profile_onboarding_cubit'

/** An onboarding at its first step, whose requests wait until the test answers them. */
function begin(savedName = '') {
  const account = { isActive: true }
  const names: { name: string; answer: (result: Result<null>) => void }[] = []
  const steps: { step: ProfileOnboardingStep; answer: (result: Result<void>) => void }[] = []
  const cubit = new ProfileOnboardingCubit(
    { accountId: 'me', session: { step: 'name', name: savedName }, isActive: () => account.isActive },
    { call: (_, { name }) => new Promise((answer) => names.push({ name, answer })) },
    { call: (_, step) => new Promise((answer) => steps.push({ step, answer })) },
  )
  const submit = (text: string) => void cubit.submitName(text)
  return { cubit, account, names, steps, submit }
}

const settled = () => new Promise((resolve) => setTimeout(resolve))

it('saves the name, then the new step, and only then shows that step', async () => {
  const { cubit, names, steps, submit } = begin()
  submit(' Sara ')
  submit('Sara once more')
  expect([names.map(({ name }) => name), cubit.state.busy]).toEqual([['Sara'], true])
  names[0]?.answer(success(null))
  await settled()
  expect([steps.map(({ step }) => step), cubit.state.step]).toEqual([['identity'], 'name'])
  steps[0]?.answer(success())
  await settled()
  expect(cubit.state).toEqual({ step: 'identity', name: 'Sara', busy: false, errorKey: null })
})

it('moves one step at a time, forward and back, even if the button is tapped twice', async () => {
  const { cubit, steps, submit } = begin('Sara')
  void cubit.goTo('next')
  submit('Sara')
  const seen = []
  for (const to of ['next', 'back', 'back', 'back', 'next'] as const) {
    for (const { answer } of steps.splice(0)) answer(success())
    await settled()
    seen.push(cubit.state.step)
    void cubit.goTo(to)
    void cubit.goTo(to)
    await settled()
  }
  expect(seen).toEqual(['identity', 'information', 'identity', 'name', 'name'])
})

it('shows what has failed, and does not send the name again once it is saved', async () => {
  const { cubit, names, steps, submit } = begin()
  submit('Sara')
  names[0]?.answer(failed(new NetworkFailure()))
  await settled()
  expect(cubit.state).toMatchObject({ busy: false, errorKey: 'errors.network' })
  submit('Sara')
  expect(cubit.state).toMatchObject({ busy: true, errorKey: null })
  names[1]?.answer(success(null))
  await settled()
  steps[0]?.answer(failed(new StorageFailure()))
  await settled()
  expect(cubit.state).toMatchObject({ step: 'name', busy: false, errorKey: 'errors.storage' })
  submit('Sara')
  await settled()
  expect([names.length, steps.length]).toEqual([2, 2])
})

it('does nothing more once another account is on screen', async () => {
  const { cubit, account, names, steps, submit } = begin()
  submit('Sara')
  account.isActive = false
  names[0]?.answer(success(null))
  await settled()
  expect([cubit.state.step, cubit.state.name, steps.length]).toEqual(['name', '', 0])
  submit('Sara')
  expect(names).toHaveLength(1)
})
