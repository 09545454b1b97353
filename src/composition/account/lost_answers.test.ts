import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { ResetPasswordUseCase } from '@/application/account/reset_password_use_case'
import { composeApplication } from '@/composition/service_locator'
import { StartupTasks } from '@/composition/start/startup_tasks'
import { memoryDevice } from '@/composition/test/memory_device'
import { AccountContext } from '@/core/context/account_context'
import { AccountRepository } from '@/domain/account/account_repository'
import { NewPassword } from '@/domain/account/new_password'
import { PasswordRecoveryRepository } from '@/domain/account/password_recovery_repository'
import { PhoneNumber } from '@/domain/account/phone_number'
import { UserAccount } from '@/domain/account/user_account'
import { VerificationRepository } from '@/domain/account/verification_repository'
import { SecureStorage } from '@/platform/secure_storage/secure_storage'
import type { FaultOrder } from '../../../local_services/frame/faults'
import { coach } from '../../../local_services/people/first_people'
import { type RunningLocalServices, startLocalServices } from '../../../local_services/start_local_services'
import { TestClient } from '../../../local_services/test_client'

let running: RunningLocalServices
let now: number

beforeEach(async () => {
  now = Date.now()
  running = await startLocalServices({ now: () => now })
  vi.stubGlobal('location', { origin: running.origin })
})

afterEach(async () => {
  vi.unstubAllGlobals()
  await running.close()
})

const value = async <T>(result: Promise<{ ok: true; value: T } | { ok: false }>): Promise<T> => {
  const found = await result
  if (!found.ok) throw new Error('It failed')
  return found.value
}

async function signIn(device: ReturnType<typeof memoryDevice>) {
  const services = await composeApplication(device.ground)
  const client = new TestClient(running)
  await client.verify(coach.mobile)
  const signedIn = new UserAccount(coach.id, coach.mobile)
  await services.get(AuthStateManager).login(signedIn, client.accessToken, client.refreshToken)
  return services
}

/** Confirms the change of number with both codes. `meet` is called just before the last request. */
function changeNumber(account: AccountRepository, number: PhoneNumber, meet = () => {}) {
  const codeOf = (mobile: string) => String(running.services.lastCode(mobile))
  return AccountContext.run(coach.id, async () => {
    const { changeToken, otpToken } = await value(account.requestPhoneChange(number))
    const first = { changeToken, otpToken, code: codeOf(coach.mobile) }
    const next = await value(account.confirmPhoneChangeCurrentMobile(first, ''))
    meet()
    const second = { changeToken, otpToken: String(next), code: codeOf(number.fullNumber) }
    return account.confirmPhoneChangeNewMobile(second, number)
  })
}

it('adopts a new phone number at the next start, if the answer to its confirmation was lost', async () => {
  const device = memoryDevice()
  const services = await signIn(device)
  const number = new PhoneNumber('+98', '9351112233')
  const confirmed = await changeNumber(services.get(AccountRepository), number, () => {
    running.services.faults.order({ method: 'POST', path: '*/ChangePhone/Confirm', answer: 'lost' })
    running.services.faults.order({ method: 'GET', path: '*/FinancialVerification', answer: 'refused' })
  })
  expect(confirmed).toMatchObject({ ok: false, failure: { messageKey: 'errors.network.unanswered' } })

  const again = await composeApplication(device.ground)
  again.get(StartupTasks).runAfterFirstFrame()
  await expect
    .poll(() => again.get(AuthStateManager).accounts)
    .toMatchObject([{ mobileNumber: number.fullNumber }])
})

it.each<{ verification: string; answer?: FaultOrder['answer']; mobile?: string }>([
  { verification: 'does not answer', answer: 'refused' },
  { verification: 'fails', answer: { status: 500 } },
  { verification: 'shows digits that both numbers have', mobile: `935${coach.mobile.slice(6)}` },
])(
  'can change the phone number after an unanswered attempt, even if the financial verification $verification',
  async ({ answer, mobile = '9351112233' }) => {
    const account = (await signIn(memoryDevice())).get(AccountRepository)
    const { faults } = running.services
    faults.order({ method: 'GET', path: '*/FinancialVerification', answer, times: 9 })
    const first = await changeNumber(account, new PhoneNumber('+98', mobile), () =>
      faults.order({ method: 'POST', path: '*/ChangePhone/Confirm', answer: 'refused' }),
    )
    expect(first).toMatchObject({ ok: false, failure: { messageKey: 'errors.network.unanswered' } })
    expect(await changeNumber(account, new PhoneNumber('+98', '9354445566'))).toMatchObject({ ok: true })
  },
)

it('forgets an unanswered change of number when its user signs out, even if another change is in progress', async () => {
  const services = await signIn(memoryDevice())
  const open = () => services.get(SecureStorage).keys('open_change/')
  const change = (mobile: string, verification: Pick<FaultOrder, 'answer' | 'delay'>) =>
    changeNumber(services.get(AccountRepository), new PhoneNumber('+98', mobile), () => {
      const { faults } = running.services
      faults.order({ method: 'POST', path: '*/ChangePhone/Confirm', answer: 'refused' })
      faults.order({ method: 'GET', path: '*/FinancialVerification', ...verification })
    })
  await change('9351112233', { answer: 'refused' })
  expect(await open()).toHaveLength(1)
  const looks = () => running.services.received.find('GET', '*/FinancialVerification').length
  const before = looks()
  const next = change('9354445566', { delay: 300 })
  await expect.poll(looks).toBe(before + 1)
  await services.get(AuthStateManager).logoutAccount(coach.id)
  await next
  await expect.poll(open).toEqual([])
})

const notKnown = { failure: { messageKey: 'errors.code_unanswered' } }

it.each<{ answer: 'lost' | 'refused'; age: number; minutes: number; told: object }>([
  { answer: 'lost', age: 0, minutes: 0, told: { ok: true } },
  { answer: 'refused', age: 0, minutes: 20, told: notKnown },
  { answer: 'refused', age: 20, minutes: 0, told: notKnown },
])(
  'a password reset (answer $answer, code $age minutes old) that is repeated $minutes minutes later returns $told',
  async ({ answer, age, minutes, told }) => {
    const services = await composeApplication(memoryDevice().ground)
    const client = new TestClient(running)
    await client.verify(coach.mobile)
    const email = 'me@example.org'
    await client.request('PUT', '/security/api/v1/User/UpdateTwoStepVerification', {
      ...{ isTwoFactorAuthentication: true, newPassword: 'blue horse 7', email },
    })
    const recovery = services.get(PasswordRecoveryRepository)
    const phoneNumber = new PhoneNumber('+98', coach.mobile.slice(3))
    const otpToken = await value(recovery.initiateRecovery(phoneNumber))
    const code = String(running.services.lastCode(coach.mobile))
    const { emailToken } = await value(recovery.validateSmsCode({ phoneNumber, otpToken, code }))

    const useCase = new ResetPasswordUseCase(recovery, { now: () => now })
    const reset = {
      phoneNumber,
      emailToken,
      code: String(running.services.lastCode(email)),
      codeAskedAt: now,
    }
    now += age * 60_000
    running.services.faults.order({ method: 'POST', path: '*/User/ResetPassword', answer })
    running.services.faults.order({ method: 'POST', path: '*/User/ResetPassword', answer: 'refused' })
    const newPassword = () => new NewPassword('green horse 8')
    expect(await useCase.call({ ...reset, newPassword: newPassword() })).toMatchObject({
      failure: { messageKey: 'errors.network.unanswered' },
    })
    now += minutes * 60_000
    const again = await useCase.call({ ...reset, newPassword: newPassword() })
    expect(again).toMatchObject(told)
    if (!again.ok) return

    const verification = services.get(VerificationRepository)
    const signInToken = await value(verification.requestVerificationCode(phoneNumber))
    const signInCode = String(running.services.lastCode(coach.mobile))
    const { twoFactorAuthToken } = await value(
      verification.verifyCode({ phoneNumber, code: signInCode, otpToken: signInToken }),
    )
    expect(await verification.verifyTwoFactorAuth(String(twoFactorAuthToken), 'green horse 8')).toMatchObject(
      {
        ok: true,
      },
    )
  },
)
