import { it } from 'vitest'
import { type ClientCase, fakeService } from '@/infrastructure/http/test/fake_service'
import { PasswordRecoveryRemoteDataSource } from './password_recovery_remote_data_source'

const { http, check } = fakeService()
const recovery = new PasswordRecoveryRemoteDataSource(http)
const mobile = '+989120000001'

it.each([
  { answer: '"abc"', result: 'abc' },
  { answer: ' abc ', result: 'abc' },
  { answer: '"', result: '"' },
  { answer: undefined, error: 'The answer is not a token' },
  { answer: { error: 'x' }, error: 'The answer is not a token' },
])('reads the token from $answer', (expected) =>
  check({
    call: () => recovery.initiateRecovery(mobile),
    request: 'POST /security/api/v1/User/InitiatePasswordRecovery',
    anonymous: true,
    body: mobile,
    ...expected,
  }),
)

it.each<ClientCase>([
  {
    call: () => recovery.validateSmsCode({ mobile, code: '12345', otpToken: 'otp1' }),
    request: 'POST /security/api/v1/User/ValidateSmsCodeForRecovery',
    anonymous: true,
    body: { mobile, otpToken: 'otp1', code: 12345 },
    answer: { emailToken: 'e1' },
    result: { emailToken: 'e1', maskedEmail: '' },
  },
  {
    call: () => recovery.resetPassword({ mobile, code: '12345', emailToken: 'e1', newPassword: 'p4ssword' }),
    request: 'POST /security/api/v1/User/ResetPassword',
    anonymous: true,
    body: { mobile, emailToken: 'e1', code: 12345, newPassword: 'p4ssword' },
  },
])('$request', check)
