/** The service's answer to a correct code or password. */
export interface VerificationResult {
  userId: string
  /** With its country code. */
  mobile: string
  /** Whether the two-step password is still needed after the code. If so, there are no tokens yet. */
  isTwoFactorAuthentication: boolean
  /** Has to be sent with the two-step password. */
  twoFactorAuthToken: string | null
  accessToken: string
  refreshToken: string
  /** If the service sends this, it is used instead of the refresh token to get new tokens. */
  sessionSelector: string | null
}
