import type { ReactNode } from 'react'
import type { ActivityKind } from '@/domain/workout/dashboards/dashboard_lists_repository'
import type { WorkoutProgramSession } from '@/domain/workout/programs/program_tree'
import type { UserWorkspace, WorkspaceRoleType } from '@/domain/workspace/user_workspace'

interface InWorkspace {
  accountId: string
  workspace: UserWorkspace
}

export interface AssignmentRoute extends InWorkspace {
  assignmentId: string
  /** For the title, until the assignment is there. */
  name?: string
  /** The session that the user comes for. */
  sessionId?: string
}

export interface RunRoute {
  accountId: string
  runId: string
  /** Whose results a coach records. */
  athleteId?: string
  /** To look at what was done; `session` is what it was about. */
  isReadOnly?: boolean
  session?: WorkoutProgramSession
}

export interface OrdersRoute {
  accountId: string
  /** Whether it is about what the user has bought, or sold. */
  role: WorkspaceRoleType
  /** Null for all sports. */
  categoryId: string | null
  assignmentId?: string
  athleteId?: string
  /** Those with this one alone, at first; in the service's words. */
  status?: string
}

/** The pages on which somebody trains and looks at what they have done. */
export abstract class TrainingRouteBuilder {
  /** The home of a sport, for athletes and for coaches. `isActive`: it is on screen. */
  abstract buildHome(home: InWorkspace & { isActive: boolean }): ReactNode
  /** What an athlete has to train today. */
  abstract buildDailySessions(of: InWorkspace): ReactNode
  /** What stands behind a number of a coach's home. */
  abstract buildActivity(of: InWorkspace & { kind: ActivityKind }): ReactNode
  /** The plans that an athlete was given. */
  abstract buildAssignments(of: InWorkspace): ReactNode
  /** One of them, with its sessions and what was done of them. */
  abstract buildAssignment(of: AssignmentRoute): ReactNode
  /** Its sessions as a part of another page, from which a coach can record them. */
  abstract buildAssignedSessions(of: AssignmentRoute): ReactNode
  /** The page on which a session is done. */
  abstract buildRun(of: RunRoute): ReactNode
  /** The same for a session that nobody has to train: to try how it goes. */
  abstract buildDemo(session: WorkoutProgramSession): ReactNode
  /** Strength records; for a coach, those of an athlete to choose. */
  abstract buildStrength(of: InWorkspace): ReactNode
  abstract buildMeasurements(of: InWorkspace): ReactNode
  /** Programs that were bought, and those that wait for their payment. */
  abstract buildOrders(orders: OrdersRoute): ReactNode
  /** The same beside everything else that was paid. */
  abstract buildOrdersTab(orders: OrdersRoute): ReactNode
}
