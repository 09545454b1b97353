import type { ReactNode } from 'react'
import type { ProfileOnboardingSession } from '@/domain/profile/profile_onboarding'

export interface ProfileOnboardingRoute {
  accountId: string
  session: ProfileOnboardingSession
  /** Whether the account is still on screen. Once it is not, the onboarding does nothing more. */
  isActive: () => boolean
}

export interface ProfileRoute {
  /** The account on screen, or any other user. */
  userId: string
  /** The profile is opened from the chat with this user. Blocking or unblocking them then returns to the chat. */
  isFromChat?: boolean
}

/** Builds the pages of this feature for other features. */
export abstract class UserProfileRouteBuilder {
  abstract buildProfile(profile: ProfileRoute): ReactNode
  /** The personal details of the account on screen. The page closes with true if they are saved. */
  abstract buildProfileInfo(): ReactNode
  /** The users whom the account on screen has blocked. */
  abstract buildBlockedUsers(): ReactNode
  /** The page closes with true once the onboarding is complete. */
  abstract buildOnboarding(onboarding: ProfileOnboardingRoute): ReactNode
}
