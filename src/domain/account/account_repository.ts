import type { Result } from '@/core/errors/result'
import type { PhoneChangeChallenge } from './phone_change_challenge'
import type { PhoneNumber } from './phone_number'

/** A one-time code that the user has typed to confirm a phone change, with the tokens that belong to it. */
export interface PhoneChangeCode {
  changeToken: string
  otpToken: string
  code: string
}

/** Changes the phone number of the account in the current `AccountContext`, or deletes that account. */
export abstract class AccountRepository {
  abstract requestPhoneChange(newNumber: PhoneNumber): Promise<Result<PhoneChangeChallenge>>
  /**
   * The service then sends a code to the new number. Returns the token of this code; null if the service sends no
   * token.
   */
  abstract confirmPhoneChangeCurrentMobile(
    proof: PhoneChangeCode,
    currentPassword: string,
  ): Promise<Result<string | null>>
  abstract confirmPhoneChangeNewMobile(proof: PhoneChangeCode, newNumber: PhoneNumber): Promise<Result<void>>
  /** Returns the new number if the service has changed it, but the answer was lost; null if there is no such change. */
  abstract recallNewMobile(): Promise<Result<string | null>>

  /** Requests a code, and returns the token that `deleteAccount` needs with it. */
  abstract requestDeleteAccountOtp(): Promise<Result<string>>
  abstract deleteAccount(code: string, otpToken: string): Promise<Result<void>>
}
