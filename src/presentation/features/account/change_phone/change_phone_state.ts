import type { PhoneNumber } from '@/domain/account/phone_number'

export type ChangePhoneStatus =
  | 'initial'
  | 'requestingCurrentCode'
  | 'currentCodeRequested'
  | 'verifyingCurrentCode'
  | 'newCodeRequested'
  | 'verifyingNewCode'
  | 'success'

export interface ChangePhoneState {
  status: ChangePhoneStatus
  newPhoneNumber: PhoneNumber | null
  changeToken: string | null
  /** Each of these two tokens belongs to the code that was sent to its number, and has to be sent together with it. */
  currentMobileOtpToken: string | null
  newMobileOtpToken: string | null
  /** Whether the password of the two-step verification has to be sent with the first code. */
  requiresCurrentPassword: boolean
}

export const initialChangePhoneState: ChangePhoneState = {
  status: 'initial',
  newPhoneNumber: null,
  changeToken: null,
  currentMobileOtpToken: null,
  newMobileOtpToken: null,
  requiresCurrentPassword: false,
}

export const isChangePhoneBusy = ({ status }: ChangePhoneState): boolean =>
  status === 'requestingCurrentCode' || status === 'verifyingCurrentCode' || status === 'verifyingNewCode'
