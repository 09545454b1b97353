import { anyText, object, orNull } from '@/core/json/json_reader'
import type { AppHttpClient } from '@/core/network/app_http_client'
import type { PhoneChangeChallenge } from '@/domain/account/phone_change_challenge'
import { securityService } from '@/infrastructure/http/service_addresses'
import { parseOneTimeCode } from './one_time_code'
import { readPhoneChangeChallenge } from './phone_change_challenge_dto'

const readOtpToken = object((field) => field('otpToken', anyText, ''))
const readMessage = object((field) => field('message', anyText, null))

/** Another mobile number for the account, and the account's end; one-time codes confirm both. */
export class AccountRemoteDataSource {
  constructor(private readonly http: AppHttpClient) {}

  /** Answers the token that goes back with the code. */
  async requestDeleteAccountOtp(): Promise<string> {
    const response = await this.http.post(securityService`User/DeleteAccount/RequestOtp`, {
      ifUnanswered: 'nothingChanged',
    })
    return response.read(readOtpToken)
  }

  async deleteAccount(code: string, otpToken: string): Promise<void> {
    await this.http.delete(securityService`User/DeleteAccount`, {
      ifUnanswered: 'leaveOpen',
      body: { otpToken, code: parseOneTimeCode(code) },
    })
  }

  async requestPhoneChange(newMobile: string): Promise<PhoneChangeChallenge> {
    const response = await this.http.post(securityService`User/ChangePhone/Request`, {
      ifUnanswered: 'nothingChanged',
      body: { newMobile },
    })
    return response.read(readPhoneChangeChallenge)
  }

  /**
   * Confirms the present number first, then the new one. The first answer is the token that belongs to the code
   * sent to the new number.
   */
  async confirmPhoneChange({
    changeToken,
    code,
    otpToken,
    currentPassword,
  }: {
    changeToken: string
    code: string
    otpToken: string
    currentPassword?: string | null
  }): Promise<string | null> {
    const response = await this.http.post(securityService`User/ChangePhone/Confirm`, {
      ifUnanswered: 'leaveOpen',
      body: {
        changeToken,
        otpToken,
        code: parseOneTimeCode(code),
        currentPassword: currentPassword || undefined,
      },
    })
    return response.read(orNull(readMessage))
  }
}
