import { useEffect } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { AppLoadingFeedback } from '@/presentation/shared/feedback/app_feedback'
import { AppRetryFeedback } from '@/presentation/shared/feedback/app_retry_feedback'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import type { SecurityCubit } from '../security_cubit'
import { E2EEBackupForm } from './e2ee_backup_form'

interface E2EEBackupSetupPageProps {
  mobileNumber: string | undefined
  createCubit: () => SecurityCubit
}

/** Creates a key backup, or changes the password of the existing one. Closes with true if that has worked. */
export function E2EEBackupSetupPage({ mobileNumber, createCubit }: E2EEBackupSetupPageProps) {
  const translate = useTranslate()
  const cubit = useOwned(createCubit)
  const state = useCubitState(cubit)
  const verify = () => cubit.verifyBackup()
  useEffect(() => void cubit.verifyBackup(), [cubit])

  // The texts of the form depend on whether there is a backup, so it is shown only when that is known.
  if (state.isBackupStatusKnown) return <E2EEBackupForm mobileNumber={mobileNumber} cubit={cubit} />
  const hasFailed = state.backupVerificationStatus === 'failure' || state.status === 'failure'
  return (
    <AppScaffold title={translate.get('label.e2ee_backup_unknown')}>
      {hasFailed ? (
        <AppRetryFeedback
          message={translate.get(state.errorMessage ?? 'label.e2ee_backup_check_failed')}
          onRetry={verify}
        />
      ) : (
        <AppLoadingFeedback title={translate.get('label.e2ee_backup_checking')} />
      )}
    </AppScaffold>
  )
}
