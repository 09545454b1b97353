import type { SecureTimeService } from '@/application/device/secure_time_service'
import { dateTime, object, orNull, parseJson, text } from '@/core/json/json_reader'
import { PhoneNumber } from '@/domain/account/phone_number'
import type { RequestedCode } from '@/domain/account/requested_code'
import type { SecureStorage } from '@/platform/secure_storage/secure_storage'
import { requestedCodeKey } from './sign_in_keys'

const readRequestedCode = object<RequestedCode>((field) => ({
  phoneNumber: new PhoneNumber(field('countryCode', text), field('number', text)),
  otpToken: field('otpToken', text),
  otpExpiresAt: field('otpExpiresAt', dateTime),
}))

export class RequestedCodeLocalDataSource {
  constructor(
    private readonly storage: SecureStorage,
    private readonly time: Pick<SecureTimeService, 'now'>,
  ) {}

  async find(): Promise<RequestedCode | null> {
    const stored = (await this.storage.readIntact([requestedCodeKey]))[requestedCodeKey]
    const code = stored ? parseJson(stored, orNull(readRequestedCode)) : null
    if (code && code.otpExpiresAt.getTime() > this.time.now()) return code
    if (stored) await this.delete()
    return null
  }

  save({ phoneNumber, ...code }: RequestedCode): Promise<void> {
    const { countryCode, number } = phoneNumber
    return this.storage.write(requestedCodeKey, JSON.stringify({ countryCode, number, ...code }))
  }

  delete(): Promise<void> {
    return this.storage.delete(requestedCodeKey)
  }
}
