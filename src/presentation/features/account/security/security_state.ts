import type { TextKey } from '@/core/texts/text_table'
export type SecurityStatus = 'initial' | 'loading' | 'success' | 'failure'

export interface SecurityState {
  /** Of the last time that the settings were loaded or changed. */
  status: SecurityStatus
  /** Of the question to the service whether there is a key backup. */
  backupVerificationStatus: SecurityStatus
  is2FAEnabled: boolean
  hasE2EEBackup: boolean
  /** Without it `hasE2EEBackup` says nothing. */
  isBackupStatusKnown: boolean
  /** The account that all this is about. */
  backupAccountId: string | null
  errorMessage: TextKey | null
}

export const initialSecurityState: SecurityState = {
  status: 'initial',
  backupVerificationStatus: 'initial',
  is2FAEnabled: false,
  hasE2EEBackup: false,
  isBackupStatusKnown: false,
  backupAccountId: null,
  errorMessage: null,
}
