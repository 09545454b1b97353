export type DeleteAccountStatus =
  'initial' | 'requestingOtp' | 'otpRequested' | 'loading' | 'success' | 'failure'

export interface DeleteAccountState {
  status: DeleteAccountStatus
  /** A text key. */
  errorMessage: string | null
  /** Goes back with the code. Kept when a code was wrong, so that another one can be tried. */
  otpToken: string | null
}
