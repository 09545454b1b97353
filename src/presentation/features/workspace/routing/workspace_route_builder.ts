import type { ReactNode } from 'react'
import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'

export interface WorkspaceOnboardingRoute {
  accountId: string
  role: WorkspaceRoleType
  /** A sport that is chosen from the beginning, to renew its membership. */
  categoryId?: string
}

/** The pages of this feature, for whoever opens them. */
export abstract class WorkspaceRouteBuilder {
  /** What the home tab shows. `isActive`: it is the tab on screen. */
  abstract buildHome(home: { accountId: string; isActive: boolean }): ReactNode
  /** The way into a sport, up to its payment. Answers true when something was ordered. */
  abstract buildOnboarding(order: WorkspaceOnboardingRoute): ReactNode
}
