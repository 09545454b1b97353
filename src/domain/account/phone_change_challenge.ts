/** What proves that an account may move to another number, step by step. */
export interface PhoneChangeChallenge {
  changeToken: string
  /** Belongs to the code that went to the present number. */
  otpToken: string
  /** Whether the two-step password has to come with that code. */
  requiresCurrentPassword: boolean
}
