import type { VisibleProfile } from '@/domain/profile/visible_profile'
import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'
import { relationshipOf, type WorkspaceRelationships } from './workspace_relationship'

/** One of the honours that users list on their profile. */
export interface WorkspaceProfileEntry {
  readonly title: string
  readonly description: string
  /** In the Gregorian calendar. */
  readonly year: number | null
}

/** Facts about a user in one role. Null stands for what does not exist, or what the viewer may not see. */
export interface SportsRoleInformation {
  readonly activatedAt: Date | null
  /** "available", "insufficient", "unrated", "withheld". */
  readonly ratingStatus: string
  readonly ratingAverage: number | null
  readonly ratingCount: number | null
  readonly activeCount: number | null
  readonly formerCount: number | null
  readonly totalCount: number | null
  /** Whether the viewer may see the people who are counted here. */
  readonly canViewDetails: boolean
  readonly durationSeconds: number | null
  readonly subscriptionActive: boolean | null
}

export interface SportsRoleDetails {
  readonly information: SportsRoleInformation | null
  readonly headline: string | null
  /** A calendar day, at local midnight. */
  readonly experienceStartedAt: Date | null
  readonly honors: readonly WorkspaceProfileEntry[]
}

export interface SportsMemberDetails extends SportsRoleDetails {
  readonly currentMentorId: string | null
  readonly currentMentorName: string | null
}

/** What one user sees of another, or of themselves, in one sport. */
export interface SportsWorkspaceProfile {
  readonly userId: string
  readonly categoryId: string
  readonly categoryName: string | null
  readonly isDeleted: boolean
  readonly bio: string | null
  readonly supplementary: VisibleProfile | null
  /** Whether `supplementary`, the user's personal details, could not be loaded. */
  readonly supplementaryUnavailable: boolean
  /** The user as an athlete; null if they are not an athlete in this sport. */
  readonly member: SportsMemberDetails | null
  readonly mentor: SportsRoleDetails | null
  readonly relationships: WorkspaceRelationships
}

/** An empty profile, for somebody who does not belong to the sport or is deleted. No request can be sent to them. */
export const withoutDetails = (
  of: Pick<SportsWorkspaceProfile, 'userId' | 'categoryId'>,
): SportsWorkspaceProfile => ({
  ...of,
  categoryName: null,
  isDeleted: false,
  bio: null,
  supplementary: null,
  supplementaryUnavailable: false,
  member: null,
  mentor: null,
  relationships: { coaching: relationshipOf('unavailable'), student: relationshipOf('unavailable') },
})

/** The roles that the user has in the sport. */
export function rolesOf({
  member,
  mentor,
}: Pick<SportsWorkspaceProfile, 'member' | 'mentor'>): WorkspaceRoleType[] {
  return [...(member ? (['member'] as const) : []), ...(mentor ? (['mentor'] as const) : [])]
}

/** Whether the profile has a headline, experience or honours that the viewer may see. */
export const hasProfileDetails = ({ member, mentor }: SportsWorkspaceProfile): boolean =>
  [member, mentor].some(
    (details) =>
      details !== null &&
      (details.experienceStartedAt !== null || details.headline !== null || details.honors.length > 0),
  )

/** Returns whole years or, in the first year, months; null for less. Only the months are compared, not their days. */
export function experienceSince(
  start: Date,
  now: Date,
): { unit: 'label.years' | 'label.months'; n: number } | null {
  const months = (now.getFullYear() - start.getFullYear()) * 12 + now.getMonth() - start.getMonth()
  if (months >= 12) return { unit: 'label.years', n: Math.floor(months / 12) }
  return months > 0 ? { unit: 'label.months', n: months } : null
}

/** What users write about themselves in one of their sports. */
export interface SportsProfileEdit {
  readonly categoryId: string
  readonly role: WorkspaceRoleType
  readonly experienceStartedAt: Date
  readonly headline: string | null
  readonly honors: readonly WorkspaceProfileEntry[]
}
