import type { ReactNode } from 'react'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { useCloseWhenDone } from '@/presentation/shared/dialogs/use_close_when_done'
import type { UserProfileInfoCubit } from '../information/user_profile_info_cubit'
import type { UserProfileCubit } from '../user_profile/user_profile_cubit'
import type { ProfileOnboardingCubit } from './profile_onboarding_cubit'
import { ProfileOnboardingInformationPage } from './profile_onboarding_information_page'
import { ProfileOnboardingNamePage } from './profile_onboarding_name_page'
import { ProfileOnboardingPhotoPage } from './profile_onboarding_photo_page'

interface ProfileOnboardingPageProps {
  createCubit: () => ProfileOnboardingCubit
  createProfile: () => UserProfileCubit
  createInformation: () => UserProfileInfoCubit
  /** Opens the page where users verify their national ID. Resolves when the page is closed. */
  openVerification: () => Promise<unknown>
  exits: ReactNode
}

/** Asks a new account for its profile, step by step; closes with true after the last one. */
export function ProfileOnboardingPage({
  createCubit,
  createProfile,
  createInformation,
  openVerification,
  exits,
}: ProfileOnboardingPageProps) {
  const onboarding = useOwned(createCubit)
  const step = useCubitState(onboarding, (state) => state.step)
  useCloseWhenDone(step === 'completed', true)
  switch (step) {
    case 'name':
      return <ProfileOnboardingNamePage onboarding={onboarding} exits={exits} />
    case 'identity':
      return <ProfileOnboardingPhotoPage onboarding={onboarding} createCubit={createProfile} />
    case 'information':
    // The last step stays in sight until the page closes.
    case 'completed':
      return (
        <ProfileOnboardingInformationPage
          onboarding={onboarding}
          createCubit={createInformation}
          openVerification={openVerification}
        />
      )
  }
}
