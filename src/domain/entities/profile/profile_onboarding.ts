/** What a new account tells about itself, in this order. A new step goes before `completed`. */
const steps = ['name', 'completed'] as const

export type ProfileOnboardingStep = (typeof steps)[number]

/** An onboarding that is not finished. */
export interface ProfileOnboardingSession {
  /** Where it goes on. */
  step: ProfileOnboardingStep
  /** The name so far, or an empty text. */
  name: string
}

/** The user setting that holds the step reached. */
export const onboardingStepSettingKey = 'profile.onboarding.v1.step'

export function isOnboardingStep(value: string): value is ProfileOnboardingStep {
  return (steps as readonly string[]).includes(value)
}

export function stepAfter(step: ProfileOnboardingStep): ProfileOnboardingStep {
  return steps[steps.indexOf(step) + 1] ?? 'completed'
}

/** Where an account goes on, from its name and the step that was stored last. */
export function nextOnboardingStep(
  name: string,
  stored: ProfileOnboardingStep | null,
): ProfileOnboardingStep {
  if (name === '') return 'name'
  // Accounts that had a name before there were steps need none of them.
  if (stored === null) return 'completed'
  return stored === 'name' ? stepAfter('name') : stored
}
