import type { AppHttpClient } from '@/core/network/app_http_client'
import type { VerificationResult } from '@/domain/account/verification_result'
import type { ClientInstallationProvider } from '@/domain/device/client_installation_provider'
import { securityService } from '@/infrastructure/http/service_addresses'
import { readAuthenticationResponse } from './authentication_response_dto'
import { parseOneTimeCode, readCodeToken } from './one_time_code'

interface SmsCode {
  /** With its country code. */
  mobile: string
  code: string
  /** The token that `requestVerificationCode` has returned. */
  otpToken: string
}

/** Signs users in with a one-time code and, as a second step that they can enable, a password. */
export class VerificationRemoteDataSource {
  constructor(
    private readonly http: AppHttpClient,
    private readonly installation: ClientInstallationProvider,
  ) {}

  /** Returns the token that has to be sent back with the code. */
  async requestVerificationCode(mobile: string): Promise<string> {
    const response = await this.http.get(securityService`Verification/${mobile}`, { requiresAuth: false })
    return readCodeToken(response.text)
  }

  async verifyCode({ mobile, code, otpToken }: SmsCode): Promise<VerificationResult> {
    const parsedCode = parseOneTimeCode(code)
    const client = await this.installation.load()
    const response = await this.http.post(securityService`User/Authentication`, {
      ifUnanswered: 'sendAgain',
      requiresAuth: false,
      body: { mobile, code: parsedCode, otpToken, policiesAccepted: true, client },
    })
    return response.read(readAuthenticationResponse)
  }

  async verifyTwoFactorAuth(twoFactorAuthToken: string, password: string): Promise<VerificationResult> {
    const response = await this.http.post(securityService`User/TwoFactorAuthentication`, {
      ifUnanswered: 'sendAgain',
      requiresAuth: false,
      body: { twoFactorAuthToken, password },
    })
    return response.read(readAuthenticationResponse)
  }

  async enable2FA(newPassword: string, email: string): Promise<void> {
    await this.http.put(securityService`User/UpdateTwoStepVerification`, {
      ifUnanswered: 'sendAgain',
      body: { isTwoFactorAuthentication: true, newPassword, email },
    })
  }

  async disable2FA(currentPassword: string): Promise<void> {
    await this.http.put(securityService`User/UpdateTwoStepVerification`, {
      ifUnanswered: 'sendAgain',
      body: { isTwoFactorAuthentication: false, currentPassword },
    })
  }
}
