import { anyText, isTrue, object } from '@/core/json/json_reader'
import type { PhoneChangeChallenge } from '@/domain/account/phone_change_challenge'

export const readPhoneChangeChallenge = object<PhoneChangeChallenge>((field) => ({
  changeToken: field('changeToken', anyText, ''),
  otpToken: field('otpToken', anyText, ''),
  requiresCurrentPassword: field('requiresCurrentPassword', isTrue),
}))
