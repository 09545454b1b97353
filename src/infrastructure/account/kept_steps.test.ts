import { expect, it } from 'vitest'
import { DefaultGuard } from '@/core/errors/default_guard'
import { success } from '@/core/errors/result'
import { PhoneNumber } from '@/domain/account/phone_number'
import { MemorySecureStorage } from '@/platform/secure_storage/memory_secure_storage'
import { KeptSteps } from './kept_steps'

it('keeps each step until its code expires', async () => {
  const storage = new MemorySecureStorage()
  const clock = { now: 60_000 }
  const steps = new KeptSteps(storage, { now: () => clock.now }, new DefaultGuard({ capture: () => {} }))
  const phoneNumber = new PhoneNumber('+98', '9120000001')
  const otpExpiresAt = new Date(60_001)
  const code = { phoneNumber, otpToken: 'token', otpExpiresAt }
  const recovery = { ...code, emailToken: 'mail', maskedEmail: null }
  const change = {
    newPhoneNumber: phoneNumber,
    changeToken: 'change',
    currentMobileOtpToken: 'current',
    newMobileOtpToken: null,
    requiresCurrentPassword: true,
    otpExpiresAt,
  }
  const find = () =>
    Promise.all([steps.requestedCode.find(), steps.passwordRecovery.find(), steps.phoneChangeOf('a').find()])
  await steps.requestedCode.save(code)
  await steps.passwordRecovery.save(recovery)
  await steps.phoneChangeOf('a').save(change)
  expect(await find()).toEqual([code, recovery, change].map((step) => success(step)))
  expect(await steps.phoneChangeOf('b').find()).toEqual(success(null))
  clock.now += 1
  expect([await find(), await storage.keys('')]).toEqual([Array(3).fill(success(null)), []])
})
