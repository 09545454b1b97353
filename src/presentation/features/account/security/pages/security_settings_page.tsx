import BlockRounded from '@mui/icons-material/BlockRounded'
import CloudUploadRounded from '@mui/icons-material/CloudUploadRounded'
import DevicesRounded from '@mui/icons-material/DevicesRounded'
import KeyRounded from '@mui/icons-material/KeyRounded'
import RefreshRounded from '@mui/icons-material/RefreshRounded'
import ShieldRounded from '@mui/icons-material/ShieldRounded'
import { Stack } from '@mui/material'
import { useEffect } from 'react'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useService } from '@/platform/service_locator/use_service'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { UserProfileRouteBuilder } from '@/presentation/features/profile/routing/user_profile_route_builder'
import { RetryButton } from '@/presentation/shared/feedback/retry_button'
import { guidePage, guideStep } from '@/presentation/shared/guide/guide_marks'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { SecurityRouteBuilder } from '../routing/security_route_builder'
import type { SecurityCubit } from '../security_cubit'
import type { SecurityState } from '../security_state'
import { SecurityActionTile } from './security_action_tile'

/** The security settings of the account on screen. */
export function SecuritySettingsPage({ createCubit }: { createCubit: () => SecurityCubit }) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const routes = useService(SecurityRouteBuilder)
  const profiles = useService(UserProfileRouteBuilder)
  const cubit = useOwned(createCubit)
  const state = useCubitState(cubit)
  const load = () => cubit.load()
  useEffect(() => void cubit.load(), [cubit])

  const accountId = state.backupAccountId
  const isLoading = state.status === 'loading'
  const backup = describeBackup(state)
  /** The result of a page must only be used for the account for which the page was opened. */
  const isSameAccount = () => cubit.state.backupAccountId === accountId

  const openTwoFactor = async () => {
    const isEnabled = await navigator.push<boolean>(() => routes.buildTwoFactor(state.is2FAEnabled))
    if (isEnabled !== undefined && isSameAccount()) cubit.note2FA(isEnabled)
  }
  const openBackup = async () => {
    const hasBackup = await navigator.push<boolean>(() => routes.buildBackup())
    if (hasBackup !== undefined && isSameAccount()) cubit.noteBackup(hasBackup)
  }
  return (
    <AppScaffold
      {...guidePage('security', { isReady: !isLoading })}
      title={translate.get('label.security_settings_title')}
    >
      <Stack spacing="8px" sx={{ maxWidth: 632, marginInline: 'auto', padding: '16px' }}>
        <SecurityActionTile
          {...guideStep('security.twoFactor')}
          icon={ShieldRounded}
          title={translate.get('label.two_factor_auth_title')}
          subtitle={translate.get('label.two_factor_auth_subtitle')}
          activeLabel={state.is2FAEnabled ? translate.get('label.active') : undefined}
          isLoading={isLoading}
          onTap={openTwoFactor}
        />
        <SecurityActionTile
          {...guideStep('security.backup')}
          icon={state.hasE2EEBackup ? KeyRounded : CloudUploadRounded}
          title={translate.get(backup.title)}
          subtitle={translate.get(backup.subtitle)}
          activeLabel={backup.isThere ? translate.get('label.status_backed_up') : undefined}
          isLoading={isLoading}
          onTap={openBackup}
        />
        {state.status === 'failure' && <RetryButton startIcon={<RefreshRounded />} onRetry={load} />}
        <SecurityActionTile
          {...guideStep('security.devices')}
          icon={DevicesRounded}
          title={translate.get('sessions.title')}
          subtitle={translate.get('sessions.subtitle')}
          onTap={() => accountId !== null && navigator.push(() => routes.buildSessions(accountId))}
        />
        <SecurityActionTile
          icon={BlockRounded}
          title={translate.get('label.blocked_users')}
          subtitle={translate.get('label.blocked_users_subtitle')}
          onTap={() => navigator.push(() => profiles.buildBlockedUsers())}
        />
      </Stack>
    </AppScaffold>
  )
}

interface BackupDescription {
  isThere: boolean
  title: TextKey
  subtitle: TextKey
}

function describeBackup({ isBackupStatusKnown, hasE2EEBackup }: SecurityState): BackupDescription {
  if (!isBackupStatusKnown) {
    return {
      isThere: false,
      title: 'label.e2ee_backup_unknown',
      subtitle: 'label.e2ee_backup_check_on_entry',
    }
  }
  return hasE2EEBackup
    ? {
        isThere: true,
        title: 'label.e2ee_backup_change_title',
        subtitle: 'label.e2ee_backup_change_subtitle',
      }
    : {
        isThere: false,
        title: 'label.e2ee_backup_create_title',
        subtitle: 'label.e2ee_backup_create_subtitle',
      }
}
