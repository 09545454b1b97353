import { AccountSafeguards } from '@/application/account/account_safeguards'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { Disable2FAUseCase } from '@/application/account/disable_2fa_use_case'
import { Enable2FAUseCase } from '@/application/account/enable_2fa_use_case'
import { RevokeDeviceSessionUseCase } from '@/application/account/revoke_device_session_use_case'
import { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import { BackupE2eeUseCase } from '@/application/keys/backup_e2ee_use_case'
import { ChangeE2EEKeyUseCase } from '@/application/keys/change_e2ee_key_use_case'
import { RecoverOrResetIdentityUseCase } from '@/application/keys/recover_or_reset_identity_use_case'
import { RegisteredKey } from '@/application/keys/registered_key'
import { forAccount } from '@/core/context/account_context'
import { DeviceSessionRepository } from '@/domain/account/device_session_repository'
import { VerificationRepository } from '@/domain/account/verification_repository'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { AccountExits } from '@/presentation/app/navigation/account_exits'
import { DeviceSessionsCubit } from '@/presentation/features/account/security/device_sessions_cubit'
import { DeviceSessionsPage } from '@/presentation/features/account/security/pages/device_sessions_page'
import { E2EEBackupSetupPage } from '@/presentation/features/account/security/pages/e2ee_backup_setup_page'
import { SecuritySettingsPage } from '@/presentation/features/account/security/pages/security_settings_page'
import { TwoFactorSetupPage } from '@/presentation/features/account/security/pages/two_factor_setup_page'
import type { IdentityRecoveryRoute } from '@/presentation/features/account/security/routing/security_route_builder'
import { SecurityCubit } from '@/presentation/features/account/security/security_cubit'
import { IdentityRecoveryPage } from '@/presentation/features/keys/identity_recovery_page'

function createSecurityCubit(get: Lookup): SecurityCubit {
  const verification = get(VerificationRepository)
  return new SecurityCubit(
    get(AuthStateManager),
    {
      backUp: get(BackupE2eeUseCase),
      changeKey: get(ChangeE2EEKeyUseCase),
      enable2FA: new Enable2FAUseCase(verification),
      disable2FA: new Disable2FAUseCase(verification),
      registeredKey: get(RegisteredKey),
      safeguards: get(AccountSafeguards),
    },
    get(DomainEventPublisher),
  )
}

export function buildSettings(get: Lookup) {
  return <SecuritySettingsPage createCubit={() => createSecurityCubit(get)} />
}

export function buildBackup(get: Lookup) {
  const mobileNumber = get(AuthStateManager).currentAuthState.currentUser?.mobileNumber
  return <E2EEBackupSetupPage mobileNumber={mobileNumber} createCubit={() => createSecurityCubit(get)} />
}

export function buildTwoFactor(get: Lookup, isEnabled: boolean) {
  const mobileNumber = get(AuthStateManager).currentAuthState.currentUser?.mobileNumber
  return (
    <TwoFactorSetupPage
      isEnabled={isEnabled}
      mobileNumber={mobileNumber}
      createCubit={() => createSecurityCubit(get)}
    />
  )
}

export function buildSessions(get: Lookup, userId: string) {
  const accounts = get(AuthStateManager)
  const sessions = get(DeviceSessionRepository)
  const createCubit = () =>
    new DeviceSessionsCubit(
      userId,
      accounts,
      forAccount(userId, sessions),
      new RevokeDeviceSessionUseCase(sessions, accounts),
    )
  return <DeviceSessionsPage userId={userId} createCubit={createCubit} />
}

export function buildIdentityRecovery(
  get: Lookup,
  { userId, initialAction, onRecovered }: IdentityRecoveryRoute,
) {
  const useCase = get(RecoverOrResetIdentityUseCase)
  return (
    <IdentityRecoveryPage
      mobileNumber={get(AuthStateManager).accounts.find((account) => account.userId === userId)?.mobileNumber}
      initialAction={initialAction}
      recoverOrReset={(params) => useCase.call(userId, params)}
      onRecovered={onRecovered}
      exits={<AccountExits userId={userId} />}
    />
  )
}
