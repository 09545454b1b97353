import type { Result } from '@/core/errors/result'
import type { PhoneChangeChallenge } from './phone_change_challenge'
import type { PhoneNumber } from './phone_number'

/** A one-time code of a phone change, with what it belongs to. */
export interface PhoneChangeCode {
  changeToken: string
  otpToken: string
  code: string
}

/** Another number for the account of the running context, and that account's end. */
export abstract class AccountRepository {
  abstract requestPhoneChange(newNumber: PhoneNumber): Promise<Result<PhoneChangeChallenge>>
  /** Answers the token of the code that then goes to the new number, if the service tells one. */
  abstract confirmPhoneChangeCurrentMobile(
    proof: PhoneChangeCode,
    currentPassword: string | null,
  ): Promise<Result<string | null>>
  abstract confirmPhoneChangeNewMobile(proof: PhoneChangeCode, newNumber: PhoneNumber): Promise<Result<void>>
  /** The number that the account has got by a change whose answer was lost; null when there is none. */
  abstract recallNewMobile(): Promise<Result<string | null>>

  /** Answers the token that goes back with the code. */
  abstract requestDeleteAccountOtp(): Promise<Result<string>>
  abstract deleteAccount(code: string, otpToken: string): Promise<Result<void>>
}
