import type { ComponentType, ReactNode } from 'react'
import type { ProfileOnboardingStep } from '@/domain/entities/profile/profile_onboarding'
import { useBlocState, useOwned } from '@/platform/bloc/hooks'
import { useCloseWhenDone } from '@/presentation/shared/widgets/use_close_when_done'
import type { ProfileOnboardingBloc } from './profile_onboarding_bloc'
import type { OnboardingStepPageProps } from './profile_onboarding_frame'
import { ProfileOnboardingNamePage } from './profile_onboarding_name_page'

const stepPages: Record<ProfileOnboardingStep, ComponentType<OnboardingStepPageProps>> = {
  name: ProfileOnboardingNamePage,
  // The last step stays in sight until the page closes.
  completed: ProfileOnboardingNamePage,
}

interface ProfileOnboardingPageProps {
  createBloc: () => ProfileOnboardingBloc
  exits: ReactNode
}

/** Asks a new account for its profile, step by step; closes with true after the last one. */
export function ProfileOnboardingPage({ createBloc, exits }: ProfileOnboardingPageProps) {
  const bloc = useOwned(createBloc)
  const step = useBlocState(bloc, (state) => state.step)
  useCloseWhenDone(step === 'completed', true)
  const StepPage = stepPages[step]
  return <StepPage bloc={bloc} exits={exits} />
}
