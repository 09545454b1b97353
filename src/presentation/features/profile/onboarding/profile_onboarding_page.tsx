import type { ComponentType } from 'react'
import type { ProfileOnboardingStep } from '@/domain/entities/profile/profile_onboarding'
import { useBlocState, useEmissions, useOwned } from '@/platform/bloc/hooks'
import { useClose } from '@/platform/navigation/navigator_view'
import type { ProfileOnboardingBloc } from './profile_onboarding_bloc'
import { ProfileOnboardingNamePage } from './profile_onboarding_name_page'

const stepPages: Record<ProfileOnboardingStep, ComponentType<{ bloc: ProfileOnboardingBloc }> | null> = {
  name: ProfileOnboardingNamePage,
  completed: null,
}

/** Asks a new account for its profile, step by step; closes with true after the last one. */
export function ProfileOnboardingPage({ createBloc }: { createBloc: () => ProfileOnboardingBloc }) {
  const bloc = useOwned(createBloc)
  const step = useBlocState(bloc, (state) => state.step)
  const close = useClose<boolean>()
  useEmissions(bloc, (next, previous) => {
    if (next.step !== previous.step && next.step === 'completed') close(true)
  })
  const StepPage = stepPages[step]
  return StepPage && <StepPage bloc={bloc} />
}
