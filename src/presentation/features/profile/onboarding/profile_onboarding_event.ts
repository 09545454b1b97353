export class SubmitOnboardingName {
  constructor(readonly text: string) {}
}

export type ProfileOnboardingEvent = SubmitOnboardingName
