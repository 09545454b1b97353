import { anyText, isTrue, object, text } from '@/core/json/json_reader'
import type { VerificationResult } from '@/domain/account/verification_result'

export const readAuthenticationResponse = object<VerificationResult>((field) => ({
  userId: field('id', text),
  mobile: field('mobile', text, ''),
  isTwoFactorAuthentication: field('isTwoFactorAuthentication', isTrue),
  twoFactorAuthToken: field('twoFactorAuthToken', text, null),
  accessToken: field('token', text, ''),
  refreshToken: field('refreshToken', anyText, ''),
  sessionSelector: field('sessionSelector', text, null),
}))
