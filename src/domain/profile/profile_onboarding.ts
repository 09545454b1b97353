/** The steps in which a new user completes the profile, in this order. A new step goes before `completed`. */
const steps = ['name', 'identity', 'information', 'completed'] as const

export type ProfileOnboardingStep = (typeof steps)[number]

/** An onboarding that is not finished. */
export interface ProfileOnboardingSession {
  /** The step to continue with. */
  step: ProfileOnboardingStep
  /** The name that the account has so far; may be empty. */
  name: string
}

/** The key of the user setting that stores the step reached. */
export const onboardingStepSettingKey = 'profile.onboarding.v1.step'

export function isOnboardingStep(value: string): value is ProfileOnboardingStep {
  return (steps as readonly string[]).includes(value)
}

export function stepAfter(step: ProfileOnboardingStep): ProfileOnboardingStep {
  return steps[steps.indexOf(step) + 1] ?? 'completed'
}

export function stepBefore(step: ProfileOnboardingStep): ProfileOnboardingStep {
  return steps[steps.indexOf(step) - 1] ?? 'name'
}

/** Returns the number of the step, from 1, and the number of steps. `completed` does not count. */
export function progressOf(step: ProfileOnboardingStep): { step: number; total: number } {
  return { step: steps.indexOf(step) + 1, total: steps.length - 1 }
}

/** Returns the step with which an account continues. `stored`: the step that was saved last. */
export function nextOnboardingStep(
  name: string,
  stored: ProfileOnboardingStep | null,
): ProfileOnboardingStep {
  if (name === '') return 'name'
  // An account that already had a name before any step was stored needs no onboarding.
  if (stored === null) return 'completed'
  return stored === 'name' ? stepAfter('name') : stored
}
