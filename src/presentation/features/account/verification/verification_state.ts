import type { PhoneNumber } from '@/domain/account/phone_number'
import type { VerificationResult } from '@/domain/account/verification_result'
import type { Country } from '@/domain/profile/place'

export type VerificationStatus =
  'initial' | 'requestingCode' | 'codeRequested' | 'verifyingCode' | 'requiresTwoFactor' | 'authenticated'

export interface VerificationState {
  status: VerificationStatus
  phoneNumber: PhoneNumber | null
  /** Has to be sent with the code. */
  otpToken: string | null
  /** Until when the sent code can be typed. */
  otpExpiresAt: Date | null
  /** The answer to the last accepted code or password. */
  verificationResult: VerificationResult | null
  countries: readonly Country[]
  isLoadingCountries: boolean
}

export const initialVerificationState: VerificationState = {
  status: 'initial',
  phoneNumber: null,
  otpToken: null,
  otpExpiresAt: null,
  verificationResult: null,
  countries: [],
  isLoadingCountries: false,
}

export const isVerificationBusy = ({ status }: VerificationState): boolean =>
  status === 'requestingCode' || status === 'verifyingCode'
