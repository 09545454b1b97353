import type { SecureTimeService } from '@/application/device/secure_time_service'
import type { Guard } from '@/core/errors/guard'
import { guarded } from '@/core/errors/guarded'
import { boolean, dateTime, type JsonReader, object, text } from '@/core/json/json_reader'
import type { KeptStep } from '@/domain/account/kept_step'
import type { PasswordRecoveryStep } from '@/domain/account/password_recovery_step'
import type { PhoneChangeStep } from '@/domain/account/phone_change_step'
import { PhoneNumber } from '@/domain/account/phone_number'
import type { RequestedCode } from '@/domain/account/requested_code'
import type { SecureStorage } from '@/platform/secure_storage/secure_storage'
import { signInStepPrefix } from './sign_in_keys'
import { StepLocalDataSource } from './step_local_data_source'

/**
 * Stores how far users have come in a sign-in, a password recovery or a change of their phone number, so that they can
 * continue after a restart.
 */
export class KeptSteps {
  constructor(
    private readonly storage: SecureStorage,
    private readonly time: Pick<SecureTimeService, 'now'>,
    private readonly guard: Guard,
  ) {}

  get requestedCode(): KeptStep<RequestedCode> {
    return this.at(`${signInStepPrefix}requested_code`, readRequestedCode)
  }

  get passwordRecovery(): KeptStep<PasswordRecoveryStep> {
    return this.at(`${signInStepPrefix}password_recovery`, readPasswordRecovery)
  }

  phoneChangeOf(accountId: string): KeptStep<PhoneChangeStep> {
    return this.at(`phone_change_${accountId}`, readPhoneChange)
  }

  private at<Step extends { otpExpiresAt: Date }>(key: string, read: JsonReader<Step>): KeptStep<Step> {
    return guarded('KeptStep', new StepLocalDataSource(this.storage, this.time, key, read), this.guard)
  }
}

const readNumber = object((field) => new PhoneNumber(field('countryCode', text), field('number', text)))

const readRequestedCode = object<RequestedCode>((field) => ({
  phoneNumber: field('phoneNumber', readNumber),
  otpToken: field('otpToken', text),
  otpExpiresAt: field('otpExpiresAt', dateTime),
}))

const readPasswordRecovery = object<PasswordRecoveryStep>((field) => ({
  phoneNumber: field('phoneNumber', readNumber),
  otpToken: field('otpToken', text),
  emailToken: field('emailToken', text, null),
  maskedEmail: field('maskedEmail', text, null),
  otpExpiresAt: field('otpExpiresAt', dateTime),
}))

const readPhoneChange = object<PhoneChangeStep>((field) => ({
  newPhoneNumber: field('newPhoneNumber', readNumber),
  changeToken: field('changeToken', text),
  currentMobileOtpToken: field('currentMobileOtpToken', text),
  newMobileOtpToken: field('newMobileOtpToken', text, null),
  requiresCurrentPassword: field('requiresCurrentPassword', boolean),
  otpExpiresAt: field('otpExpiresAt', dateTime),
}))
