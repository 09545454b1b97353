/** The service's answer to a request to change the phone number: what the confirmation of the current number needs. */
export interface PhoneChangeChallenge {
  changeToken: string
  /** Has to be sent with the code that the current number has received. */
  otpToken: string
  /** Whether the confirmation of the current number also needs the two-step password. */
  requiresCurrentPassword: boolean
}
