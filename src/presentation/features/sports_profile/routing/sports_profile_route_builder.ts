import type { ReactNode } from 'react'
import type { UserMembership } from '@/domain/explore/search_user'
import type { WorkspaceRequestDirection } from '@/domain/sports_profile/relationship_request'
import type { UserWorkspace, WorkspaceRoleType } from '@/domain/workspace/user_workspace'

export interface SportsProfileRoute {
  /** The account of the viewer. */
  accountId: string
  userId: string
  /**
   * The sport to show first. If null, the sport of the open workspace or, if the user does not have it, any of theirs.
   */
  categoryId: string | null
  /** The role to show first. By default, one that the user has in this sport. */
  role?: WorkspaceRoleType
  /** All sports of the user, if they are known. */
  memberships?: readonly UserMembership[]
}

/** Builds the pages of this feature for other features. */
export abstract class SportsProfileRouteBuilder {
  /** The profile of a user in their sports. */
  abstract buildProfile(profile: SportsProfileRoute): ReactNode
  /** Lets users edit what they write about themselves in one of their sports. */
  abstract buildSettings(own: { accountId: string; workspace: UserWorkspace }): ReactNode
  /** The requests to work together that the account has received and sent in the open workspace. */
  abstract buildRequests(requests: { accountId: string; direction?: WorkspaceRequestDirection }): ReactNode
}
