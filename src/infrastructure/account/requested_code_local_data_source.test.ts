import { expect, it } from 'vitest'
import { PhoneNumber } from '@/domain/account/phone_number'
import { MemorySecureStorage } from '@/platform/secure_storage/memory_secure_storage'
import { RequestedCodeLocalDataSource } from './requested_code_local_data_source'

it('keeps a code for as long as it can be typed', async () => {
  const storage = new MemorySecureStorage()
  const codes = new RequestedCodeLocalDataSource(storage, { now: () => 60_000 })
  const code = { phoneNumber: new PhoneNumber('+98', '9120000001'), otpToken: 'token' }
  const fresh = { ...code, otpExpiresAt: new Date(60_001) }
  await codes.save(fresh)
  expect(await codes.find()).toEqual(fresh)
  await codes.save({ ...code, otpExpiresAt: new Date(60_000) })
  expect([await codes.find(), await storage.keys('')]).toEqual([null, []])
})
