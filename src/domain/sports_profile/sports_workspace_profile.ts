import type { VisibleProfile } from '@/domain/profile/visible_profile'
import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'
import { relationshipOf, type WorkspaceRelationships } from './workspace_relationship'

/** An honour. */
export interface WorkspaceProfileEntry {
  readonly title: string
  readonly description: string
  /** Gregorian. */
  readonly year: number | null
}

/** What the service knows of a role; null is what the viewer may not see, or what there is not. */
export interface SportsRoleInformation {
  readonly activatedAt: Date | null
  /** "available", "insufficient", "unrated", "withheld". */
  readonly ratingStatus: string
  readonly ratingAverage: number | null
  readonly ratingCount: number | null
  readonly activeCount: number | null
  readonly formerCount: number | null
  readonly totalCount: number | null
  /** Whether the viewer may see who they are. */
  readonly canViewDetails: boolean
  readonly durationSeconds: number | null
  readonly subscriptionActive: boolean | null
}

export interface SportsRoleDetails {
  readonly information: SportsRoleInformation | null
  readonly headline: string | null
  /** A day. */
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
  /** The personal details could not be had just now. */
  readonly supplementaryUnavailable: boolean
  /** The user as an athlete; null for somebody who is none. */
  readonly member: SportsMemberDetails | null
  readonly mentor: SportsRoleDetails | null
  readonly relationships: WorkspaceRelationships
}

/** Of somebody who does not belong to the sport, or has gone: there is nothing to see, and nothing to ask for. */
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

/** What the user is in the sport. */
export function rolesOf({
  member,
  mentor,
}: Pick<SportsWorkspaceProfile, 'member' | 'mentor'>): WorkspaceRoleType[] {
  return [...(member ? (['member'] as const) : []), ...(mentor ? (['mentor'] as const) : [])]
}

/** Whether the user tells, or lets the viewer see, anything. */
export const hasProfileDetails = ({ member, mentor }: SportsWorkspaceProfile): boolean =>
  [member, mentor].some(
    (details) =>
      details !== null &&
      (details.experienceStartedAt !== null || details.headline !== null || details.honors.length > 0),
  )

/** Whole years or, in the first one, months; days do not count. Null for less. */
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
