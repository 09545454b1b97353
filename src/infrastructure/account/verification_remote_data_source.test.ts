import { it } from 'vitest'
import { type ClientCase, fakeService } from '@/infrastructure/http/test/fake_service'
import { VerificationRemoteDataSource } from './verification_remote_data_source'

const { http, check } = fakeService()
const installation = {
  installationId: 'i1',
  clientApp: 'web',
  platform: 'android',
  deviceName: 'phone',
  osVersion: '15',
}
const verification = new VerificationRemoteDataSource(http, { load: async () => installation })
const mobile = '+989120000001'

it.each<ClientCase>([
  {
    call: () => verification.requestVerificationCode(mobile),
    request: 'GET /security/api/v1/Verification/%2B989120000001',
    anonymous: true,
    answer: 'otp1\r\n',
    result: 'otp1',
  },
  {
    call: () => verification.requestVerificationCode(mobile),
    request: 'GET /security/api/v1/Verification/%2B989120000001',
    anonymous: true,
    answer: '<!doctype html><title>Gateway</title>',
    error: 'The answer is not a token',
  },
  {
    call: () => verification.verifyCode({ mobile, code: '۱۲۳۴۵', otpToken: 'otp1' }),
    request: 'POST /security/api/v1/User/Authentication',
    anonymous: true,
    body: { mobile, code: 12345, otpToken: 'otp1', policiesAccepted: true, client: installation },
    answer: { id: 'u1', mobile, token: 'access', refreshToken: 12, sessionSelector: 'selector', status: 1 },
    result: {
      userId: 'u1',
      mobile,
      isTwoFactorAuthentication: false,
      twoFactorAuthToken: null,
      accessToken: 'access',
      refreshToken: '12',
      sessionSelector: 'selector',
    },
  },
  {
    call: () => verification.verifyCode({ mobile, code: '12a', otpToken: 'otp1' }),
    error: 'A one-time code has only digits',
  },
  {
    call: () => verification.verifyTwoFactorAuth('second', 'p4ssword'),
    request: 'POST /security/api/v1/User/TwoFactorAuthentication',
    anonymous: true,
    body: { twoFactorAuthToken: 'second', password: 'p4ssword' },
    answer: { token: 'access' },
    error: "id doesn't contain a text",
  },
  {
    call: () => verification.enable2FA('p4ssword', 'a@b.c'),
    request: 'PUT /security/api/v1/User/UpdateTwoStepVerification',
    body: { isTwoFactorAuthentication: true, newPassword: 'p4ssword', email: 'a@b.c' },
  },
  {
    call: () => verification.disable2FA('p4ssword'),
    request: 'PUT /security/api/v1/User/UpdateTwoStepVerification',
    body: { isTwoFactorAuthentication: false, currentPassword: 'p4ssword' },
  },
])('$request', check)
