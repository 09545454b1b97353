/** The service's answer to a right code or password. */
export interface VerificationResult {
  userId: string
  /** With its country code. */
  mobile: string
  /** After the code: whether the two-step password has still to be given. There are no tokens before that. */
  isTwoFactorAuthentication: boolean
  /** Goes back with the two-step password. */
  twoFactorAuthToken: string | null
  accessToken: string
  refreshToken: string
  /** What the token refresh exchanges in place of the refresh token, where the service sends one. */
  sessionSelector: string | null
}
