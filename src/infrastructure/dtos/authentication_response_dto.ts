import { anyText, isTrue, object, text } from '@/core/json/json_reader'

export interface AuthenticationResponseDto {
  userId: string
  mobile: string
  /** Whether the password has still to be given; there are no other tokens before that. */
  isTwoFactorAuthentication: boolean
  twoFactorAuthToken: string | null
  accessToken: string
  refreshToken: string
  sessionSelector: string | null
}

export const readAuthenticationResponse = object<AuthenticationResponseDto>((field) => ({
  userId: field('id', text),
  mobile: field('mobile', text, ''),
  isTwoFactorAuthentication: field('isTwoFactorAuthentication', isTrue),
  twoFactorAuthToken: field('twoFactorAuthToken', text, null),
  accessToken: field('token', text, ''),
  refreshToken: field('refreshToken', anyText, ''),
  sessionSelector: field('sessionSelector', text, null),
}))
