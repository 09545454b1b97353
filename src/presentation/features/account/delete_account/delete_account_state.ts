export type DeleteAccountStatus = 'initial' | 'requestingOtp' | 'loading' | 'success'

export interface DeleteAccountState {
  status: DeleteAccountStatus
  /** Has to be sent with the code. Kept after a wrong code, so that the user can try another one. */
  otpToken: string | null
}
