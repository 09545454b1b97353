import type { ReactNode } from 'react'
import type { ProfileOnboardingSession } from '@/domain/profile/profile_onboarding'

export interface ProfileOnboardingRoute {
  accountId: string
  session: ProfileOnboardingSession
  /** Whether the account is still the one on screen; nothing happens for it any more once it is not. */
  isActive: () => boolean
}

export interface ProfileRoute {
  /** The account on screen itself, or anybody else. */
  userId: string
  /** The chat with the user lies below: who blocks them there goes back to it. */
  isFromChat?: boolean
}

/** The pages of this feature, for whoever opens them. */
export abstract class UserProfileRouteBuilder {
  abstract buildProfile(profile: ProfileRoute): ReactNode
  /** The personal details of the account on screen. Answers whether they were saved. */
  abstract buildProfileInfo(): ReactNode
  /** Whom the account on screen has blocked. */
  abstract buildBlockedUsers(): ReactNode
  /** Answers true when the profile has all that it needs. */
  abstract buildOnboarding(onboarding: ProfileOnboardingRoute): ReactNode
}
