import type { AppHttpClient } from '@/core/network/app_http_client'
import type { PasswordRecoveryChallenge } from '@/domain/account/password_recovery_challenge'
import { securityService } from '@/infrastructure/http/service_addresses'
import { parseOneTimeCode, readCodeToken } from './one_time_code'
import { readPasswordRecoveryResponse } from './password_recovery_response_dto'

/** A new password for somebody who forgot theirs: proven by a code to the phone and one to the e-mail address. */
export class PasswordRecoveryRemoteDataSource {
  constructor(private readonly http: AppHttpClient) {}

  /** Answers the token that goes back with the code from the phone. */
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
