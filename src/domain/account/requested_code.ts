import type { PhoneNumber } from './phone_number'

/** A one-time code that was sent to a phone to sign in there. */
export interface RequestedCode {
  readonly phoneNumber: PhoneNumber
  /** Goes back with the code. */
  readonly otpToken: string
  /** Until when the code can be typed. */
  readonly otpExpiresAt: Date
}
