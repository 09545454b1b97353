import type { ReactNode } from 'react'
import type { UserMembership } from '@/domain/explore/search_user'
import type { WorkspaceRequestDirection } from '@/domain/sports_profile/relationship_request'
import type { UserWorkspace, WorkspaceRoleType } from '@/domain/workspace/user_workspace'

export interface SportsProfileRoute {
  /** The account that looks. */
  accountId: string
  userId: string
  /** The sport to begin with; null for the first one that fits. */
  categoryId: string | null
  /** The side to begin with. Without one, the page finds out what the user is there. */
  role?: WorkspaceRoleType
  /** All sports of the user, where they are known. */
  memberships?: readonly UserMembership[]
}

/** The pages of this feature, for whoever opens them. */
export abstract class SportsProfileRouteBuilder {
  /** Who somebody is in their sports. */
  abstract buildProfile(profile: SportsProfileRoute): ReactNode
  /** What the account tells about itself in one of its own sports. */
  abstract buildSettings(own: { accountId: string; workspace: UserWorkspace }): ReactNode
  /** Who wants to train with whom, in the workspace that is open. */
  abstract buildRequests(requests: { accountId: string; direction?: WorkspaceRequestDirection }): ReactNode
}
