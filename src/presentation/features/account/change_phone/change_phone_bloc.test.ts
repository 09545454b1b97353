/*
 * Sends events to the bloc for changing a phone number, with the real use case for the second code
 * but hand-made service and storage objects. A shared helper goes as far as submitting that code,
 * and each test decides what follows.
 */
import { expect, it } from 'vitest'
import { ConfirmPhoneChangeNewMobileUseCase } from '@/application/account/confirm_phone_change_new_mobile_use_case'
import { type Result, success } from '@/core/errors/result'
import { PhoneNumber } from '@/domain/account/phone_number'
import { ChangePhoneBloc } from './change_phone_bloc'
import {
  ChangePhoneCurrentCodeSubmitted,
  ChangePhoneNewCodeSubmitted,
  ChangePhoneRequested,
} from './change_phone_event'

const newNumber = new PhoneNumber('+98', '9123334455')
/**
 * A timer fires after the promise callbacks that are already queued, so the handlers of one event
 * can finish before the next is sent.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve))

/** A change for which the service answers with `newMobileToken` to the first code and waits at the second. */
async function changeUpToNewNumber(newMobileToken: string | null) {
  const stored: string[][] = []
  // Replaced by the real resolver once the service is called. The helper therefore returns a
  // function that reads this variable late, not its present value.
  let confirm: (answer: Result<void>) => void = () => {}
  const bloc = new ChangePhoneBloc(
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
  )
  const errors: string[] = []
  bloc.effects.subscribe(({ type, messageKey }) => type === 'error' && errors.push(messageKey))
  bloc.add(new ChangePhoneRequested(newNumber))
  await settled()
  bloc.add(new ChangePhoneCurrentCodeSubmitted('123456', null))
  await settled()
  // Holds for a null token as well: its absence must show only when the second code is submitted.
  expect(bloc.state.status).toBe('newCodeRequested')
  bloc.add(new ChangePhoneNewCodeSubmitted('654321'))
  return { bloc, stored, errors, confirm: () => confirm(success()) }
}

it('stores the new number also when its page was left while the code was checked', async () => {
  const { bloc, stored, confirm } = await changeUpToNewNumber('n')
  // Closing comes before the answer, so the number must be stored without an open bloc.
  bloc.close()
  confirm()
  await settled()
  expect(stored).toEqual([['me', '+989123334455']])
})

it('begins anew when the service has not said what the second code belongs to', async () => {
  const { bloc, errors } = await changeUpToNewNumber(null)
  expect([bloc.state.status, errors]).toEqual(['initial', ['errors.session_timeout']])
})

it('refuses an invalid number at once, and the same one again', async () => {
  const { bloc, errors } = await changeUpToNewNumber('n')
  bloc.add(new ChangePhoneRequested(new PhoneNumber('+98', '12')))
  // An equal error has to be reported again, so two entries are expected, without any wait.
  bloc.add(new ChangePhoneRequested(new PhoneNumber('+98', '12')))
  expect(errors).toEqual(['errors.invalid_phone_number', 'errors.invalid_phone_number'])
})
