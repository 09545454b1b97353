/*
 * Tests the cubit of the sign-in against a service whose answers are held back until the test
 * gives them. This lets a test place a reset or a newer request between a call and its answer. One
 * list records statuses and error messages in the order in which they occur, and most checks
 * compare that list with the calls that reached the service.
 */
import { describe, expect, it } from 'vitest'
import { NetworkFailure, ValidationFailure } from '@/core/errors/failure'
import { failed, success } from '@/core/errors/result'
import type { PasswordRecoveryStep } from '@/domain/account/password_recovery_step'
import { PhoneNumber } from '@/domain/account/phone_number'
import type { RequestedCode } from '@/domain/account/requested_code'
import type { VerificationResult } from '@/domain/account/verification_result'
import type { Country } from '@/domain/profile/place'
import { HeldOperation } from '@/presentation/shared/testing/held_operation'
import { memoryStep } from '@/presentation/shared/testing/memory_step'
import { VerificationCubit } from './verification_cubit'
import { initialVerificationState, type VerificationState } from './verification_state'

const phone = new PhoneNumber('+98', '9123456789')
/**
 * Needs no two-step password, so a code answered with this goes straight on to `authenticate`.
 * Tests that need the password override the flag.
 */
const accepted: VerificationResult = {
  userId: 'u1',
  mobile: phone.fullNumber,
  isTwoFactorAuthentication: false,
  twoFactorAuthToken: null,
  accessToken: 'access',
  refreshToken: 'refresh',
  sessionSelector: null,
}
/**
 * Counts as a typing error and not as a spent code, so the cubit keeps the token and the expiry
 * time.
 */
const wrongCode = failed(new ValidationFailure('errors.invalid_code'))

/**
 * Builds a cubit with its own service. Passing the same `requestedCode` to two calls imitates a
 * page that is closed and opened again, because the stored code is all that they share.
 */
function openPage(requestedCode = memoryStep<RequestedCode>()) {
  const service = {
    getCountries: new HeldOperation<void, Country[]>(),
    requestCode: new HeldOperation<PhoneNumber, string>(),
    verifyCode: new HeldOperation<unknown, VerificationResult>(),
    verifyTwoFactorAuth: new HeldOperation<unknown, VerificationResult>(),
    remember2FA: new HeldOperation<string, void>(),
    authenticate: new HeldOperation<VerificationResult, void>(),
    requestedCode,
    passwordRecovery: memoryStep<PasswordRecoveryStep>(),
  }
  // The spread supplies `authenticate`, `requestedCode` and `passwordRecovery` under their own
  // names. The other operations are wrapped in the shape that the cubit expects.
  const cubit = new VerificationCubit({
    ...service,
    safeguards: { remember2FA: service.remember2FA.call },
    time: { now: Date.now },
    geography: { getCountries: service.getCountries.call },
    verification: {
      requestVerificationCode: service.requestCode.call,
      verifyCode: service.verifyCode.call,
      // A held operation takes one input, so the two arguments are joined in an object.
      verifyTwoFactorAuth: (token, password) => service.verifyTwoFactorAuth.call({ token, password }),
    },
  })
  // Holds statuses and error keys together, so that a test can check their order. Success notices
  // are left out.
  const news: string[] = []
  cubit.stream.subscribe(({ status }) => news.push(status))
  cubit.effects.subscribe(({ type, messageKey }) => type === 'error' && news.push(messageKey))
  /** Requests a code. The service answers with `token`. */
  const sendCode = async (token: string) => {
    cubit.requestCode(phone)
    await service.requestCode.answer(success(token))
    // Empties the array in place. The subscriptions and the tests hold this same array, so a new
    // one would not reach them.
    news.length = 0
  }
  return { cubit, service, news, sendCode }
}

describe('VerificationCubit', () => {
  it('signs in with a number and its code', async () => {
    const { cubit, service, news } = openPage()
    cubit.requestCode(phone)
    await service.requestCode.answer(success('token'))
    // The code expires 120,000 ms after the request. If 40 ms pass before this line, 119,960
    // remain, so the limit leaves almost a second for a slow run.
    expect(Number(cubit.state.otpExpiresAt) - Date.now()).toBeGreaterThan(119_000)
    cubit.verifyCode(phone, '123456')
    expect(service.verifyCode.calls).toEqual([{ phoneNumber: phone, code: '123456', otpToken: 'token' }])
    // The cubit also stores that the account has no two-step verification, but does not wait for
    // that. So `remember2FA` needs no answer here.
    await service.verifyCode.answer(success(accepted))
    expect(service.authenticate.calls).toEqual([accepted])
    await service.authenticate.answer(success())
    expect(news).toEqual(['requestingCode', 'codeRequested', 'verifyingCode', 'authenticated'])
  })

  it('asks for the two-step password if the account has one, and stores that it does', async () => {
    const { cubit, service, news, sendCode } = openPage()
    await sendCode('token')
    cubit.verifyCode(phone, '123456')
    await service.verifyCode.answer(
      success({ ...accepted, isTwoFactorAuthentication: true, twoFactorAuthToken: 'second' }),
    )
    expect([news.at(-1), cubit.state.verificationResult?.twoFactorAuthToken]).toEqual([
      'requiresTwoFactor',
      'second',
    ])
    // The outer spaces belong to the password and have to reach the service unchanged.
    cubit.verifyTwoFactorAuth('second', ' pass word ')
    expect(service.verifyTwoFactorAuth.calls).toMatchObject([{ password: ' pass word ' }])
    // `isTwoFactorAuthentication` says that the account has the password, so it is still true here.
    await service.verifyTwoFactorAuth.answer(success({ ...accepted, isTwoFactorAuthentication: true }))
    expect(service.remember2FA.calls).toEqual(['u1'])
    // Storing the setting fails on purpose: the sign-in has to go on to `authenticate` all the
    // same.
    await service.remember2FA.answer(failed(new NetworkFailure()))
    await service.authenticate.answer(success())
    expect(news.at(-1)).toBe('authenticated')
  })

  it('sends the two-step password as it was typed after each new code, even if it was refused before', async () => {
    const { cubit, service, sendCode } = openPage()
    // Both rounds type the same password, and the service refuses it each time. The refusal in the
    // first round must not keep the second from being sent, because the password may have been
    // reset in between.
    for (const _ of ['before the password was reset', 'after that']) {
      await sendCode('token')
      cubit.verifyCode(phone, '123456')
      await service.verifyCode.answer(success({ ...accepted, isTwoFactorAuthentication: true }))
      cubit.verifyTwoFactorAuth('second', 'blue horse 7')
      await service.verifyTwoFactorAuth.answer(failed(new ValidationFailure('errors.invalid_password')))
    }
    const sent = { token: 'second', password: 'blue horse 7' }
    expect(service.verifyTwoFactorAuth.calls).toEqual([sent, sent])
  })

  it('shows the same error again when it occurs again, and keeps the code usable after a typing error', async () => {
    const { cubit, service, news, sendCode } = openPage()
    // As long as `phone`, but with a leading zero. The test relies on `isValid` being false for
    // it.
    const wrongNumber = new PhoneNumber('+98', '0912345678')
    cubit.requestCode(wrongNumber)
    cubit.requestCode(wrongNumber)
    // Nothing has to be awaited, because the cubit refuses the number before its first `await`.
    // The status stays 'initial' both times, so it is the notices that make the repeated error
    // visible.
    expect(news.filter((each) => each === 'errors.invalid_phone_number')).toHaveLength(2)
    expect(service.requestCode.calls).toEqual([])

    await sendCode('token')
    const { otpToken, otpExpiresAt, phoneNumber } = cubit.state
    cubit.verifyCode(phone, '000000')
    await service.verifyCode.answer(wrongCode)
    // The status comes before the message, because `fail` changes the state first and then
    // announces the error.
    expect(news).toEqual(['verifyingCode', 'initial', 'errors.invalid_code'])
    expect(cubit.state).toMatchObject({ otpToken, otpExpiresAt, phoneNumber })
  })

  it.each<[string, (page: ReturnType<typeof openPage>) => Promise<void>]>([
    [
      'about a code that a newer one has replaced',
      async ({ service, sendCode }) => {
        await sendCode('newer')
        // Answers the check of the older code, which is still open while the newer code has
        // already arrived.
        await service.verifyCode.answer(wrongCode)
      },
    ],
    [
      'after the user has given up the number',
      async ({ cubit, service, news }) => {
        cubit.reset()
        // The reset itself reports 'initial'. That is removed here, so anything found later comes
        // from the late answer.
        news.length = 0
        // An accepted code is the telling case: without the check for an outdated step, the cubit
        // would go on to sign the account in.
        await service.verifyCode.answer(success(accepted))
      },
    ],
  ])('ignores an answer %s', async (_, happens) => {
    const page = openPage()
    await page.sendCode('older')
    page.cubit.verifyCode(phone, '123456')
    await happens(page)
    expect([page.news, page.service.authenticate.calls]).toEqual([[], []])
  })

  it('continues with the code after the page was closed, until the code has been accepted', async () => {
    const device = memoryStep<RequestedCode>()
    await openPage(device).sendCode('token')
    const { cubit, service, news } = openPage(device)
    cubit.resume()
    // `resume` reads from storage and has no held answer to wait for. A timer runs after the
    // promise callbacks that are already due, so the cubit has finished by then.
    await new Promise((resolve) => setTimeout(resolve))
    expect([news, cubit.state]).toMatchObject([['codeRequested'], { phoneNumber: phone, otpToken: 'token' }])
    cubit.verifyCode(phone, '000000')
    await service.verifyCode.answer(wrongCode)
    expect(device.value).not.toBeNull()
    cubit.verifyCode(phone, '123456')
    await service.verifyCode.answer(success(accepted))
    // `authenticate` has not been answered yet. The stored code goes as soon as the service
    // accepts it, not when the account is signed in.
    expect(device.value).toBeNull()
  })

  it('ends the sign-in once the account is signed in, even if another code was requested meanwhile', async () => {
    const { cubit, service, news, sendCode } = openPage()
    await sendCode('token')
    cubit.verifyCode(phone, '123456')
    await service.verifyCode.answer(success(accepted))
    // Begins a newer step while `authenticate` is still open, so the step that checked the code is
    // outdated from here on.
    cubit.requestCode(phone)
    await service.authenticate.answer(success())
    // Signing in has outdated this request in turn, so its token must not bring the status back to
    // 'codeRequested'.
    await service.requestCode.answer(success('newer'))
    expect(news.at(-1)).toBe('authenticated')
  })

  it('loads the countries only once, and works without them if that fails', async () => {
    const { cubit, service } = openPage()
    const load = () => cubit.loadCountries()
    load()
    // Stopped by `isLoadingCountries`, because the first load has no answer yet.
    load()
    await service.getCountries.answer(failed(new NetworkFailure()))
    expect(cubit.state).toEqual<VerificationState>(initialVerificationState)
    load()
    await service.getCountries.answer(success([{ id: '1', name: 'Iran', code: 'IR' }]))
    load()
    // Four loads make two calls: the first one, and the one after the failure. The second found a
    // load running, and the last found the countries already there.
    expect([service.getCountries.calls.length, cubit.state.countries.length]).toEqual([2, 1])
  })
})
