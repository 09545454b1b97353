/*
 * Exercises the recovery cubit against held operations, whose answers each test releases by hand.
 * That makes it possible to act between a request and its answer, for example to give up
 * meanwhile. Each call of `openPage` builds a new cubit, and handing the same kept step to several
 * of them stands for closing and reopening the page.
 */
import { describe, expect, it } from 'vitest'
import { ValidationFailure } from '@/core/errors/failure'
import { failed, success } from '@/core/errors/result'
import type { PasswordRecoveryChallenge } from '@/domain/account/password_recovery_challenge'
import type { PasswordRecoveryStep } from '@/domain/account/password_recovery_step'
import { PhoneNumber } from '@/domain/account/phone_number'
import { HeldOperation } from '@/presentation/shared/testing/held_operation'
import { memoryStep } from '@/presentation/shared/testing/memory_step'
import { PasswordRecoveryCubit } from './password_recovery_cubit'

/**
 * Has to pass `isValid`, or `initiate` would stop before it calls the service.
 */
const phoneNumber = new PhoneNumber('+98', '9123456789')

function openPage(step = memoryStep<PasswordRecoveryStep>()) {
  const service = {
    initiate: new HeldOperation<PhoneNumber, string>(),
    validateSmsCode: new HeldOperation<unknown, PasswordRecoveryChallenge>(),
    resetPassword: new HeldOperation<unknown, void>(),
  }
  // The reset operation is passed whole because the cubit expects an object with `call`. The other
  // two are passed as plain functions under the repository's method names.
  const cubit = new PasswordRecoveryCubit(
    { initiateRecovery: service.initiate.call, validateSmsCode: service.validateSmsCode.call },
    service.resetPassword,
    step,
    { now: Date.now },
  )
  // Collects statuses and error keys in one list, so tests can check their order. Success notices
  // are left out.
  const news: string[] = []
  cubit.stream.subscribe(({ status }) => news.push(status))
  cubit.effects.subscribe(({ type, messageKey }) => type === 'error' && news.push(messageKey))
  return { cubit, service, news }
}

describe('PasswordRecoveryCubit', () => {
  it('goes on to the next step after each correct code, and accepts another code after a wrong one', async () => {
    const { cubit, service, news } = openPage()
    cubit.initiate(phoneNumber)
    await service.initiate.answer(success('sms'))
    cubit.validateSmsCode('123456')
    expect(service.validateSmsCode.calls).toEqual([{ phoneNumber, code: '123456', otpToken: 'sms' }])
    await service.validateSmsCode.answer(success({ emailToken: 'mail', maskedEmail: '' }))
    expect(news.at(-1)).toBe('smsCodeValidated')
    // The first round fails and the second succeeds with the same input, which shows that the
    // e-mail token survives a wrong code.
    for (const answer of [failed(new ValidationFailure('errors.invalid_email_code')), success()]) {
      cubit.resetPassword('654321', ' pass word ')
      await service.resetPassword.answer(answer)
    }
    // The spaces around the password must arrive untrimmed. `codeAskedAt` is a number because this
    // same cubit validated the SMS code.
    expect(service.resetPassword.calls[1]).toEqual({
      phoneNumber,
      emailToken: 'mail',
      code: '654321',
      newPassword: { value: ' pass word ' },
      codeAskedAt: expect.any(Number),
    })
    // The failed round gives 'initial' before its error key, since `fail` patches first and
    // announces afterwards. The second round adds the last two entries.
    expect(news.slice(-4)).toEqual([
      'initial',
      'errors.invalid_email_code',
      'resettingPassword',
      'passwordReset',
    ])
  })

  it('continues where the page was closed, until the password is set or the recovery was given up', async () => {
    const device = memoryStep<PasswordRecoveryStep>()
    const first = openPage(device)
    first.cubit.initiate(phoneNumber)
    await first.service.initiate.answer(success('sms'))
    const second = openPage(device)
    await second.cubit.resume()
    expect(second.news).toEqual(['codeRequested'])
    second.cubit.validateSmsCode('123456')
    await second.service.validateSmsCode.answer(success({ emailToken: 'mail', maskedEmail: 'a***' }))
    // The kept step now has an e-mail token, so this cubit resumes one step further than the
    // second did.
    const third = openPage(device)
    await third.cubit.resume()
    expect(third.cubit.state).toMatchObject({ status: 'smsCodeValidated', maskedEmail: 'a***', phoneNumber })
    third.cubit.resetPassword('654321', 'password')
    await third.service.resetPassword.answer(success())
    expect(device.value).toBeNull()
    // Nothing is kept any more, so this changes nothing. The new request then saves a step again,
    // for `startAnew` to delete.
    await first.cubit.resume()
    first.cubit.initiate(phoneNumber)
    await first.service.initiate.answer(success('sms'))
    first.cubit.startAnew()
    expect(device.value).toBeNull()
  })

  it('refuses a step while the earlier ones are not done', () => {
    const { cubit, news } = openPage()
    cubit.validateSmsCode('123456')
    cubit.resetPassword('123456', 'password')
    // No 'initial' is listed, because the status was 'initial' already.
    expect(news).toEqual(['errors.session_timeout', 'errors.session_timeout'])
  })

  it('ignores the answer for a number that the user has given up', async () => {
    const { cubit, service, news } = openPage()
    cubit.initiate(phoneNumber)
    cubit.startAnew()
    await service.initiate.answer(success('sms'))
    // Had the late answer been accepted, 'codeRequested' would be the last entry.
    expect(news.at(-1)).toBe('initial')
  })
})
