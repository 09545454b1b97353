import type { PhoneNumber } from '@/domain/entities/verification/phone_number'

export type ChangePhoneStatus =
  | 'initial'
  | 'requestingCurrentCode'
  | 'currentCodeRequested'
  | 'verifyingCurrentCode'
  | 'newCodeRequested'
  | 'verifyingNewCode'
  | 'success'
  | 'failure'

export interface ChangePhoneState {
  status: ChangePhoneStatus
  /** A text key. */
  errorMessage: string | null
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
  errorMessage: null,
  newPhoneNumber: null,
  changeToken: null,
  currentMobileOtpToken: null,
  newMobileOtpToken: null,
  requiresCurrentPassword: false,
}

export const isChangePhoneBusy = ({ status }: ChangePhoneState): boolean =>
  status === 'requestingCurrentCode' || status === 'verifyingCurrentCode' || status === 'verifyingNewCode'
