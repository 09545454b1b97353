import type { TextKey } from '@/core/texts/text_table'
import type { ProfileOnboardingSession } from '@/domain/profile/profile_onboarding'

/** `step` is the step on screen, `name` the name that was saved last. */
export interface ProfileOnboardingState extends ProfileOnboardingSession {
  busy: boolean
  /** Why the last action failed. */
  errorKey: TextKey | null
}
