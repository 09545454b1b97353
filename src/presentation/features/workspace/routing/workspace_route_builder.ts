import type { ReactNode } from 'react'
import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'

export interface WorkspaceOnboardingRoute {
  accountId: string
  role: WorkspaceRoleType
  /** A sport that is chosen from the beginning, to renew its membership. */
  categoryId?: string
}

/** Builds the pages of this feature for other features. */
export abstract class WorkspaceRouteBuilder {
  /** The content of the home tab. `isActive`: whether this tab is selected. */
  abstract buildHome(home: { accountId: string; isActive: boolean }): ReactNode
  /** The page on which users order memberships. Closes with true if something was ordered, now or earlier. */
  abstract buildOnboarding(order: WorkspaceOnboardingRoute): ReactNode
}
