import { anyText, isTrue, object } from '@/core/json/json_reader'

export interface PhoneChangeChallengeDto {
  changeToken: string
  /** Belongs to the code that went to the present number. */
  otpToken: string
  requiresCurrentPassword: boolean
}

export const readPhoneChangeChallenge = object<PhoneChangeChallengeDto>((field) => ({
  changeToken: field('changeToken', anyText, ''),
  otpToken: field('otpToken', anyText, ''),
  requiresCurrentPassword: field('requiresCurrentPassword', isTrue),
}))
