import { expect, it } from 'vitest'
import { ConfirmPhoneChangeNewMobileUseCase } from '@/application/account/confirm_phone_change_new_mobile_use_case'
import { type Result, success } from '@/core/errors/result'
import type { PhoneChangeStep } from '@/domain/account/phone_change_step'
import { PhoneNumber } from '@/domain/account/phone_number'
import { memoryStep } from '@/presentation/shared/testing/memory_step'
import { ChangePhoneCubit } from './change_phone_cubit'

const newNumber = new PhoneNumber('+98', '9123334455')
const settled = () => new Promise((resolve) => setTimeout(resolve))

/** A change for which the service answers with `newMobileToken` to the first code and waits at the second. */
async function changeUpToNewNumber(newMobileToken: string | null, step = memoryStep<PhoneChangeStep>()) {
  const stored: string[][] = []
  let confirm: (answer: Result<void>) => void = () => {}
  const cubit = new ChangePhoneCubit(
    'me',
    {
      requestPhoneChange: async () =>
        success({ changeToken: 'c', otpToken: 'o', requiresCurrentPassword: false }),
      confirmPhoneChangeCurrentMobile: async () => success(newMobileToken),
    },
    new ConfirmPhoneChangeNewMobileUseCase(
      { confirmPhoneChangeNewMobile: () => new Promise((answer) => (confirm = answer)) },
      { updateAccountMobile: async (...account) => void stored.push(account) },
    ),
    step,
    { now: Date.now },
  )
  const errors: string[] = []
  cubit.effects.subscribe(({ type, messageKey }) => type === 'error' && errors.push(messageKey))
  cubit.request(newNumber)
  await settled()
  cubit.confirmCurrentMobile('123456', null)
  await settled()
  expect(cubit.state.status).toBe('newCodeRequested')
  cubit.confirmNewMobile('654321')
  return { cubit, stored, errors, confirm: () => confirm(success()) }
}

it('stores the new number also when its page was left while the code was checked', async () => {
  const { cubit, stored, confirm } = await changeUpToNewNumber('n')
  cubit.close()
  confirm()
  await settled()
  expect(stored).toEqual([['me', '+989123334455']])
})

it('begins anew when the service has not said what the second code belongs to', async () => {
  const { cubit, errors } = await changeUpToNewNumber(null)
  expect([cubit.state.status, errors]).toEqual(['initial', ['errors.session_timeout']])
})

it('refuses an invalid number at once, and the same one again', async () => {
  const { cubit, errors } = await changeUpToNewNumber('n')
  cubit.request(new PhoneNumber('+98', '12'))
  cubit.request(new PhoneNumber('+98', '12'))
  expect(errors).toEqual(['errors.invalid_phone_number', 'errors.invalid_phone_number'])
})
