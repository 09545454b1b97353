import type { AppHttpClient } from '@/core/network/app_http_client'
import type { PasswordRecoveryChallenge } from '@/domain/account/password_recovery_challenge'
import { securityService } from '@/infrastructure/http/service_addresses'
import { parseOneTimeCode, readCodeToken } from './one_time_code'
import { readPasswordRecoveryResponse } from './password_recovery_response_dto'

/** Resets a forgotten password. The user needs a code from an SMS and one from an e-mail. */
export class PasswordRecoveryRemoteDataSource {
  constructor(private readonly http: AppHttpClient) {}

  /** Returns the token that has to be sent back with the code from the SMS. */
  async initiateRecovery(mobile: string): Promise<string> {
    const response = await this.http.post(securityService`User/InitiatePasswordRecovery`, {
      ifUnanswered: 'nothingChanged',
      requiresAuth: false,
      body: mobile,
    })
    return readCodeToken(response.text)
  }

  async validateSmsCode({
    mobile,
    code,
    otpToken,
  }: {
    mobile: string
    code: string
    otpToken: string
  }): Promise<PasswordRecoveryChallenge> {
    const response = await this.http.post(securityService`User/ValidateSmsCodeForRecovery`, {
      ifUnanswered: 'sendAgain',
      requiresAuth: false,
      body: { mobile, otpToken, code: parseOneTimeCode(code) },
    })
    return response.read(readPasswordRecoveryResponse)
  }

  /** `code` is the one from the e-mail. */
  async resetPassword({
    mobile,
    code,
    emailToken,
    newPassword,
  }: {
    mobile: string
    code: string
    emailToken: string
    newPassword: string
  }): Promise<void> {
    await this.http.post(securityService`User/ResetPassword`, {
      ifUnanswered: 'leaveOpen',
      requiresAuth: false,
      body: { mobile, emailToken, code: parseOneTimeCode(code), newPassword },
    })
  }
}
