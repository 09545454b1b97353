/** The second proof: a code that was sent to the account's recovery address. */
export interface PasswordRecoveryChallenge {
  emailToken: string
  /** The address with most of its characters hidden; may be empty. */
  maskedEmail: string
}
