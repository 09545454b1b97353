import type { PhoneNumber } from '@/domain/account/phone_number'

export type PasswordRecoveryStatus =
  | 'initial'
  | 'requestingCode'
  | 'codeRequested'
  | 'validatingSmsCode'
  | 'smsCodeValidated'
  | 'resettingPassword'
  | 'passwordReset'

export interface PasswordRecoveryState {
  status: PasswordRecoveryStatus
  phoneNumber: PhoneNumber | null
  /** Has to be sent with the code from the phone. */
  otpToken: string | null
  /** Has to be sent with the code from the e-mail. */
  emailToken: string | null
  maskedEmail: string | null
  /** Until when the code from the phone can be typed. */
  otpExpiresAt: Date | null
}

export const initialPasswordRecoveryState: PasswordRecoveryState = {
  status: 'initial',
  phoneNumber: null,
  otpToken: null,
  emailToken: null,
  maskedEmail: null,
  otpExpiresAt: null,
}

export const isPasswordRecoveryBusy = ({ status }: PasswordRecoveryState): boolean =>
  status === 'requestingCode' || status === 'validatingSmsCode' || status === 'resettingPassword'
