/** What a new account tells about itself, in this order. A new step goes before `completed`. */
const steps = ['name', 'identity', 'information', 'completed'] as const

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

export function stepBefore(step: ProfileOnboardingStep): ProfileOnboardingStep {
  return steps[steps.indexOf(step) - 1] ?? 'name'
}

/** Where the step stands, from 1, and how many there are. */
export function progressOf(step: ProfileOnboardingStep): { step: number; total: number } {
  return { step: steps.indexOf(step) + 1, total: steps.length - 1 }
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
