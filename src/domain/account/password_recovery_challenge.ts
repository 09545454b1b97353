/** The second step of a password recovery: the service has sent a code to the account's recovery e-mail address. */
export interface PasswordRecoveryChallenge {
  emailToken: string
  /** The address with most of its characters hidden; may be empty. */
  maskedEmail: string
}
