import { it } from 'vitest'
import { type ClientCase, fakeService } from '@/infrastructure/http/test/fake_service'
import { AccountRemoteDataSource } from './account_remote_data_source'

const { http, changes, check } = fakeService()
const accounts = new AccountRemoteDataSource(http, changes, { accounts: [] })
const confirmation = { changeToken: 'c1', code: '12345', otpToken: 'otp1' }
const sentConfirmation = { changeToken: 'c1', otpToken: 'otp1', code: 12345 }
const confirm = 'POST /security/api/v1/User/ChangePhone/Confirm'

it.each<ClientCase>([
  {
    call: () => accounts.requestDeleteAccountOtp(),
    request: 'POST /security/api/v1/User/DeleteAccount/RequestOtp',
    answer: { otpToken: 12 },
    result: '12',
  },
  {
    call: () => accounts.deleteAccount('12345', 'otp1'),
    request: 'DELETE /security/api/v1/User/DeleteAccount',
    body: { otpToken: 'otp1', code: 12345 },
  },
  {
    call: () => accounts.requestPhoneChange('+989120000002'),
    request: 'POST /security/api/v1/User/ChangePhone/Request',
    body: { newMobile: '+989120000002' },
    answer: { changeToken: 'c1', otpToken: 'otp1', requiresCurrentPassword: 'true' },
    result: { changeToken: 'c1', otpToken: 'otp1', requiresCurrentPassword: false },
  },
  {
    call: () => accounts.confirmPhoneChange({ ...confirmation, currentPassword: 'p4ssword' }),
    request: confirm,
    body: { ...sentConfirmation, currentPassword: 'p4ssword' },
    answer: { message: 'otp2' },
    result: 'otp2',
  },
  {
    call: () => accounts.confirmPhoneChange({ ...confirmation, currentPassword: '' }),
    request: confirm,
    body: sentConfirmation,
    answer: 'done',
    result: null,
  },
])('$request', check)
