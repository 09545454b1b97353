import type { PhoneNumber } from './phone_number'

/** A one-time code for signing in, which was sent to the user's phone. */
export interface RequestedCode {
  readonly phoneNumber: PhoneNumber
  /** Has to be sent with the code. */
  readonly otpToken: string
  readonly otpExpiresAt: Date
}
