/*
 * Supplies the startup gate with everything it can do for one account: load the later subsystems,
 * check or register the identity, recover a key and complete the profile. The gate decides when to
 * call these actions; here they are only bound to the account. Services that an action needs are
 * looked up when it runs, since some may not be registered before `prepare` is done.
 */
import { filter } from 'rxjs'
import { AccountSafeguards } from '@/application/account/account_safeguards'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { DomainEventStream } from '@/application/events/domain_event_stream'
import { CheckIdentityStatusUseCase } from '@/application/keys/check_identity_status_use_case'
import { GenerateAndRegisterIdentityUseCase } from '@/application/keys/generate_and_register_identity_use_case'
import { LoadProfileOnboardingUseCase } from '@/application/profile/load_profile_onboarding_use_case'
import { NetworkFailure } from '@/core/errors/failure'
import { Guard } from '@/core/errors/guard'
import { IdentityRecoveryRequiredDomainEvent } from '@/domain/keys/identity_recovery_required_domain_event'
import { isPendingRecovery } from '@/domain/keys/pending_recovery'
import type { ProfileOnboardingSession } from '@/domain/profile/profile_onboarding'
import { pendingRecoverySettingKey } from '@/domain/settings/user_setting_keys'
import { UserSettingRepository } from '@/domain/settings/user_setting_repository'
import { AppNavigator } from '@/platform/navigation/navigator'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { type StartupGateActions, StartupGateCubit } from '@/presentation/app/startup/startup_gate_cubit'
import { SecurityRouteBuilder } from '@/presentation/features/account/security/routing/security_route_builder'
import { UserProfileRouteBuilder } from '@/presentation/features/profile/routing/user_profile_route_builder'

/**
 * Creates the gate in front of an account's home page, which asks for a missing key or an incomplete profile. `prepare`
 * loads the later subsystems: before it has finished, only the services of the first ones may be used.
 */
export function createStartupGate(
  get: Lookup,
  userId: string,
  prepare: () => Promise<void>,
): StartupGateCubit<ProfileOnboardingSession> {
  // This lookup, the next one and that of the event stream happen at once, so these three services
  // must be registered before the later subsystems are.
  const accounts = get(AuthStateManager)
  const navigator = get(AppNavigator)
  const pendingRecovery = { accountId: userId, key: pendingRecoverySettingKey }
  // Compares anew on each call, so the answer turns false as soon as another account is current or
  // nobody is signed in.
  const isCurrent = () => accounts.currentUserId === userId
  const actions: StartupGateActions<ProfileOnboardingSession> = {
    isCurrent,
    prepare: () =>
      get(Guard).runAsync(prepare, {
        context: 'LaterSubsystems.begin',
        // Ignores what was thrown: any error from `prepare` is mapped to a network failure.
        onError: () => new NetworkFailure(),
      }),
    hasPendingRecovery: async () => {
      const setting = await get(UserSettingRepository).get(pendingRecovery)
      // A setting that cannot be read counts as no pending recovery, so a failed read does not
      // hold up the start.
      return setting.ok && isPendingRecovery(setting.value)
    },
    clearPendingRecovery: () => get(UserSettingRepository).delete(pendingRecovery),
    checkIdentity: (state) => get(CheckIdentityStatusUseCase).call(userId, state),
    registerIdentity: () => get(GenerateAndRegisterIdentityUseCase).call(userId),
    saveHasBackup: (hasBackup) => get(AccountSafeguards).rememberKeyBackup(userId, hasBackup),
    openRecovery: async (initialAction, onRecovered) => {
      const page = get(SecurityRouteBuilder).buildIdentityRecovery({ userId, initialAction, onRecovered })
      // Only an explicit true counts as success. A page closed without a result gives false.
      return (await navigator.push<boolean>(() => page)) === true
    },
    // Passes the check itself, not its present value, so that the use case can notice a change of
    // account while it is loading.
    loadOnboarding: () => get(LoadProfileOnboardingUseCase).call(userId, { isActive: isCurrent }),
    openOnboarding: async (session) => {
      const page = get(UserProfileRouteBuilder).buildOnboarding({
        accountId: userId,
        session,
        isActive: isCurrent,
      })
      return (await navigator.push<boolean>(() => page)) === true
    },
  }
  // The stream carries events for all accounts. Without the filter, a request for one account
  // would reach the gate of another.
  const recoveryRequests = get(DomainEventStream)
    .on(IdentityRecoveryRequiredDomainEvent)
    .pipe(filter(({ forUserId }) => forUserId === userId))
  return new StartupGateCubit(actions, recoveryRequests)
}
