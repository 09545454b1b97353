import type { ReactNode } from 'react'
import type { UserWorkspace, WorkspaceRoleType } from '@/domain/workspace/user_workspace'

/** The pages of this feature, for whoever opens them. */
export abstract class SportsProfileRouteBuilder {
  /** Who somebody is in one sport. Without a role, the page finds out in which they are there. */
  abstract buildProfile(profile: {
    accountId: string
    userId: string
    categoryId: string
    role?: WorkspaceRoleType
  }): ReactNode
  /** What the account tells about itself in one of its own sports. */
  abstract buildSettings(own: { accountId: string; workspace: UserWorkspace }): ReactNode
  /** Who wants to train with whom. */
  abstract buildRequests(requests: { accountId: string }): ReactNode
}
