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
  /** Each goes back with the code that was sent to that number. */
  currentMobileOtpToken: string | null
  newMobileOtpToken: string | null
  /** Whether the two-step password has to come with the first code. */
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
