import type { AuthStateManager } from '@/application/account/auth_state_manager'
import { AccountContext } from '@/core/context/account_context'
import { UnansweredException } from '@/core/exceptions/server_exception'
import { anyText, type JsonRecord, object, orNull, text } from '@/core/json/json_reader'
import type { AppHttpClient } from '@/core/network/app_http_client'
import type { PhoneChangeChallenge } from '@/domain/account/phone_change_challenge'
import type { Found, OpenChanges } from '@/infrastructure/http/open_changes'
import { securityService } from '@/infrastructure/http/service_addresses'
import { parseOneTimeCode } from './one_time_code'
import { readPhoneChangeChallenge } from './phone_change_challenge_dto'

const readOtpToken = object((field) => field('otpToken', anyText, ''))
const readMessage = object((field) => field('message', anyText, null))

const readMaskedMobile = object((field) => field('maskedMobile', text, ''))

/** The name of the one change of a number that may be open. */
const phoneChange = 'phone-number'

interface PhoneChangeProof {
  changeToken: string
  code: string
  otpToken: string
}

/** Another mobile number for the account, and the account's end; one-time codes confirm both. */
export class AccountRemoteDataSource {
  constructor(
    private readonly http: AppHttpClient,
    private readonly changes: OpenChanges,
    private readonly accounts: Pick<AuthStateManager, 'accounts'>,
  ) {}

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

  /** Proves the new number, which is the account's from then on. */
  async confirmNewMobile({ newMobile, ...proof }: PhoneChangeProof & { newMobile: string }): Promise<void> {
    await this.changes.makeOnce({
      name: phoneChange,
      wanted: { newMobile },
      isPersonal: true,
      send: async () => {
        await this.confirmPhoneChange(proof)
        return newMobile
      },
      find: this.findMobile,
    })
  }

  /** The number that the account has got by a change whose answer was lost; null when there is none. */
  recallNewMobile(): Promise<string | null> {
    return this.changes.recall(phoneChange, this.findMobile)
  }

  /** Only the financial verification tells an account's number, a few of its digits, and only where it can be read. */
  private readonly findMobile = async ({ newMobile }: JsonRecord): Promise<Found<string> | null> => {
    const response = await this.http.get(securityService`FinancialVerification`).catch(() => null)
    const [lastDigits] = /\d{3,}$/.exec(response?.read(orNull(readMaskedMobile)) ?? '') ?? []
    const known = this.accounts.accounts.find(
      ({ userId }) => userId === AccountContext.currentId,
    )?.mobileNumber
    // The number before it may end in the same ones.
    if (!lastDigits || (known !== newMobile && known?.endsWith(lastDigits))) throw new UnansweredException()
    return typeof newMobile === 'string' && newMobile.endsWith(lastDigits) ? { answer: newMobile } : null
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
  }: PhoneChangeProof & { currentPassword?: string | null }): Promise<string | null> {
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
