/*
 * Builds the onboarding and settings pages and wires their dependencies from the lookup. Both
 * pages get a factory for their bloc instead of a finished bloc, so nothing of the bloc exists
 * until the page calls it. Navigation that leaves the settings page is passed in as a callback.
 */
import type { ReactNode } from 'react'
import { AuthStateManager } from '@/application/abstractions/auth_state_manager'
import { SecureTimeService } from '@/application/abstractions/secure_time_service'
import { SaveProfileOnboardingStepUseCase } from '@/application/use_cases/profile/save_profile_onboarding_step_use_case'
import { UpsertProfileNameUseCase } from '@/application/use_cases/profile/upsert_profile_name_use_case'
import { SetNotificationsEnabledUseCase } from '@/application/use_cases/settings/set_notifications_enabled_use_case'
import { UserPreferencesRepository } from '@/domain/repositories/user_preferences_repository'
import { UserProfileRepository } from '@/domain/repositories/user_profile_repository'
import { UserSettingRepository } from '@/domain/repositories/user_setting_repository'
import { AppNavigator } from '@/platform/navigation/navigator'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { AccountExits } from '@/presentation/app/navigation/account_exits'
import { AccountManagementRouteBuilder } from '@/presentation/features/account/routing/account_management_route_builder'
import { ProfileOnboardingBloc } from '@/presentation/features/profile/onboarding/profile_onboarding_bloc'
import { ProfileOnboardingPage } from '@/presentation/features/profile/onboarding/profile_onboarding_page'
import type { OnboardingRoute } from '@/presentation/features/profile/routing/user_profile_route_builder'
import { SettingsBloc } from '@/presentation/features/settings/settings_bloc'
import { SettingsPage } from '@/presentation/features/settings/settings_page'

export function buildOnboarding(get: Lookup, route: OnboardingRoute): ReactNode {
  // The use cases and their repositories are looked up when the factory runs, so building the
  // element alone resolves none of them.
  const createBloc = () =>
    new ProfileOnboardingBloc(
      route,
      new UpsertProfileNameUseCase(get(UserProfileRepository), get(SecureTimeService)),
      new SaveProfileOnboardingStepUseCase(get(UserSettingRepository)),
    )
  return <ProfileOnboardingPage createBloc={createBloc} exits={<AccountExits userId={route.accountId} />} />
}

export function buildSettings(get: Lookup): ReactNode {
  // This one instance goes to both the bloc and the use case, so a change made through the use
  // case reaches the same object that the bloc reads.
  const preferences = get(UserPreferencesRepository)
  const createBloc = () => new SettingsBloc(preferences, new SetNotificationsEnabledUseCase(preferences))
  const openAccountManagement = () => {
    // The user is read on each call instead of when the page is built, so a change of account in
    // between is respected. Without a signed-in user the call does nothing.
    const userId = get(AuthStateManager).currentUserId
    if (!userId) return
    // The element is built before the push, and the pushed builder hands back this same element
    // each time it runs.
    const page = get(AccountManagementRouteBuilder).buildManagement(userId)
    void get(AppNavigator).push(() => page)
  }
  return <SettingsPage createBloc={createBloc} openAccountManagement={openAccountManagement} />
}
