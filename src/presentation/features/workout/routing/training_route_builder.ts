import type { ReactNode } from 'react'
import type { UserWorkspace, WorkspaceRoleType } from '@/domain/workspace/user_workspace'

interface InWorkspace {
  accountId: string
  workspace: UserWorkspace
}

/** The pages on which somebody trains and looks at what they have done. */
export abstract class TrainingRouteBuilder {
  /** The home of a sport, for athletes and for coaches. `isActive`: it is on screen. */
  abstract buildHome(home: InWorkspace & { isActive: boolean }): ReactNode
  /** The plans that an athlete was given. */
  abstract buildAssignments(of: InWorkspace): ReactNode
  /** One of them, with its sessions and what was done of them. */
  abstract buildAssignment(of: InWorkspace & { assignmentId: string }): ReactNode
  /** The page on which a session is done. */
  abstract buildRun(of: InWorkspace & { assignmentId: string; sessionId: string }): ReactNode
  /** Strength records; for a coach, those of an athlete to choose. */
  abstract buildStrength(of: InWorkspace & { athleteId?: string }): ReactNode
  abstract buildMeasurements(of: InWorkspace & { athleteId?: string }): ReactNode
  /** Programs that were bought, as a part of another page. */
  abstract buildOrders(orders: {
    accountId: string
    /** Of the sport that a coach has open; null for all. */
    categoryId: string | null
    role: WorkspaceRoleType
  }): ReactNode
}
