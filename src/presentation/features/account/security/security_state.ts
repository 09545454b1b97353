import type { TextKey } from '@/core/texts/text_table'
export type SecurityStatus = 'initial' | 'loading' | 'success' | 'failure'

export interface SecurityState {
  /** The status of the last request that has loaded or changed the settings. */
  status: SecurityStatus
  /** The status of the request that asks the service whether there is a key backup. */
  backupVerificationStatus: SecurityStatus
  is2FAEnabled: boolean
  hasE2EEBackup: boolean
  /** While this is false, `hasE2EEBackup` has no meaning. */
  isBackupStatusKnown: boolean
  /** The account whose settings were requested last; null before that. */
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
