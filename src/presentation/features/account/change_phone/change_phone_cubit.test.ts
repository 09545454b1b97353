import { expect, it } from 'vitest'
import { ConfirmPhoneChangeNewMobileUseCase } from '@/application/account/confirm_phone_change_new_mobile_use_case'
import { type Result, success } from '@/core/errors/result'
import type { PhoneChangeStep } from '@/domain/account/phone_change_step'
import { PhoneNumber } from '@/domain/account/phone_number'
import { memoryStep } from '@/presentation/shared/testing/memory_step'
import { ChangePhoneCubit } from './change_phone_cubit'

const newNumber = new PhoneNumber('+98', '9123334455')
const settled = () => new Promise((resolve) => setTimeout(resolve))

/**
 * Enters both codes of a change. The service answers the first one with `newMobileToken`, and the second one only after
 * `confirm`.
 */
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
  cubit.confirmCurrentMobile('123456', '')
  await settled()
  expect(cubit.state.status).toBe('newCodeRequested')
  cubit.confirmNewMobile('654321')
  return { cubit, stored, errors, confirm: () => confirm(success()) }
}

it('stores the new number even if the page was closed while the code was being checked', async () => {
  const { cubit, stored, confirm } = await changeUpToNewNumber('n')
  cubit.close()
  confirm()
  await settled()
  expect(stored).toEqual([['me', '+989123334455']])
})

it('starts again if the service has returned no token for the second code', async () => {
  const { cubit, errors } = await changeUpToNewNumber(null)
  expect([cubit.state.status, errors]).toEqual(['initial', ['errors.session_timeout']])
})

it('refuses an invalid number at once, and shows the error again at the next attempt', async () => {
  const { cubit, errors } = await changeUpToNewNumber('n')
  cubit.request(new PhoneNumber('+98', '12'))
  cubit.request(new PhoneNumber('+98', '12'))
  expect(errors).toEqual(['errors.invalid_phone_number', 'errors.invalid_phone_number'])
})
