import type { ReactNode } from 'react'
import { SecureTimeService } from '@/application/device/secure_time_service'
import { SaveProfileOnboardingStepUseCase } from '@/application/profile/save_profile_onboarding_step_use_case'
import { UpsertProfileNameUseCase } from '@/application/profile/upsert_profile_name_use_case'
import { UserProfileRepository } from '@/domain/profile/user_profile_repository'
import { UserSettingRepository } from '@/domain/settings/user_setting_repository'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { AccountExits } from '@/presentation/app/navigation/account_exits'
import { ProfileOnboardingCubit } from '@/presentation/features/profile/onboarding/profile_onboarding_cubit'
import { ProfileOnboardingPage } from '@/presentation/features/profile/onboarding/profile_onboarding_page'
import type { ProfileOnboardingRoute } from '@/presentation/features/profile/routing/user_profile_route_builder'
import { WalletRouteBuilder } from '@/presentation/features/wallet/routing/wallet_route_builder'
import { createUserProfileCubit, createUserProfileInfoCubit } from './profile_holders'

export function buildOnboarding(get: Lookup, route: ProfileOnboardingRoute): ReactNode {
  const { accountId } = route
  const createCubit = () =>
    new ProfileOnboardingCubit(
      route,
      new UpsertProfileNameUseCase(get(UserProfileRepository), get(SecureTimeService)),
      new SaveProfileOnboardingStepUseCase(get(UserSettingRepository)),
    )
  return (
    <ProfileOnboardingPage
      createCubit={createCubit}
      createProfile={() => createUserProfileCubit(get, accountId)}
      createInformation={() => createUserProfileInfoCubit(get)}
      openVerification={() => get(WalletRouteBuilder).openVerification({ accountId })}
      exits={<AccountExits userId={accountId} />}
    />
  )
}
