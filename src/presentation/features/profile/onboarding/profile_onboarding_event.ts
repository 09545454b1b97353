export class SubmitOnboardingName {
  constructor(readonly text: string) {}
}

/** To the next step, or back to the one before. */
export class ChangeOnboardingStep {
  constructor(readonly to: 'next' | 'back') {}
}

export type ProfileOnboardingEvent = SubmitOnboardingName | ChangeOnboardingStep
