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

/** The name under which `OpenChanges` stores a change of the mobile number. An account has at most one such change. */
const phoneChange = 'phone-number'

interface PhoneChangeProof {
  changeToken: string
  code: string
  otpToken: string
}

/** Changes the account's mobile number, or deletes the account. Both are confirmed with one-time codes. */
export class AccountRemoteDataSource {
  constructor(
    private readonly http: AppHttpClient,
    private readonly changes: OpenChanges,
    private readonly accounts: Pick<AuthStateManager, 'accounts'>,
  ) {}

  /** Returns the token that has to be sent back with the one-time code. */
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

  /** Confirms the new number, which belongs to the account from then on. */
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

  /** Returns the new number of a change that succeeded although its answer was lost; null if there was none. */
  recallNewMobile(): Promise<string | null> {
    return this.changes.recall(phoneChange, this.findMobile)
  }

  /**
   * Finds out whether the account has the new number. Only the financial verification shows the number, and only its
   * last digits. Throws if they are not available, or prove nothing.
   */
  private readonly findMobile = async ({ newMobile }: JsonRecord): Promise<Found<string> | null> => {
    const response = await this.http.get(securityService`FinancialVerification`).catch(() => null)
    const [lastDigits] = /\d{3,}$/.exec(response?.read(orNull(readMaskedMobile)) ?? '') ?? []
    const known = this.accounts.accounts.find(
      ({ userId }) => userId === AccountContext.currentId,
    )?.mobileNumber
    // The digits prove nothing if the old number ends in them, too.
    if (!lastDigits || (known !== newMobile && known?.endsWith(lastDigits))) throw new UnansweredException()
    return typeof newMobile === 'string' && newMobile.endsWith(lastDigits) ? { answer: newMobile } : null
  }

  /**
   * Has to be called twice: for the present number, and then for the new one. The first call returns the token of the
   * code that was sent to the new number.
   */
  async confirmPhoneChange({
    changeToken,
    code,
    otpToken,
    currentPassword,
  }: PhoneChangeProof & { currentPassword?: string }): Promise<string | null> {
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
