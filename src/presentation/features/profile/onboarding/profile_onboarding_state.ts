import type { TextKey } from '@/core/texts/text_table'
import type { ProfileOnboardingSession } from '@/domain/profile/profile_onboarding'

/** The session, with the step on screen and the name as it is saved. */
export interface ProfileOnboardingState extends ProfileOnboardingSession {
  busy: boolean
  /** Why the last action failed. */
  errorKey: TextKey | null
}
