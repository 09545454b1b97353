export type DeleteAccountStatus = 'initial' | 'requestingOtp' | 'loading' | 'success'

export interface DeleteAccountState {
  status: DeleteAccountStatus
  /** Goes back with the code. Kept when a code was wrong, so that another one can be tried. */
  otpToken: string | null
}
