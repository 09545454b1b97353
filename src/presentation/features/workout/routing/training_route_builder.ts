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
  /** The title of the page until the assignment has loaded. */
  name?: string
  /** A session to highlight and show first. */
  sessionId?: string
}

export interface RunRoute {
  accountId: string
  runId: string
  /** The athlete whose results a coach records. */
  athleteId?: string
  /** Shows a run without changing it. `session` is the session that was done. */
  isReadOnly?: boolean
  session?: WorkoutProgramSession
}

export interface OrdersRoute {
  accountId: string
  /** `member` lists the user's own orders, `mentor` those of the user's athletes. */
  role: WorkspaceRoleType
  /** Null for all sports. */
  categoryId: string | null
  assignmentId?: string
  athleteId?: string
  /** The status filter with which the page opens, as the service names it. */
  status?: string
}

/** The pages on which somebody trains and looks at what they have done. */
export abstract class TrainingRouteBuilder {
  /** The home page of a sport, for athletes and for coaches. `isActive`: whether its tab is selected. */
  abstract buildHome(home: InWorkspace & { isActive: boolean }): ReactNode
  /** The sessions that an athlete has today, including finished ones. */
  abstract buildDailySessions(of: InWorkspace): ReactNode
  /** The list behind a number on a coach's home page. */
  abstract buildActivity(of: InWorkspace & { kind: ActivityKind }): ReactNode
  /** The programs that were assigned to an athlete. */
  abstract buildAssignments(of: InWorkspace): ReactNode
  /** One assigned program, with its sessions and their history. */
  abstract buildAssignment(of: AssignmentRoute): ReactNode
  /** The sessions of an assigned program, as a part of another page. From there, a coach can record their results. */
  abstract buildAssignedSessions(of: AssignmentRoute): ReactNode
  /** The page on which a session is done, or looked at afterwards. */
  abstract buildRun(of: RunRoute): ReactNode
  /** Like `buildRun`, but only to try a session of a program. Nothing is recorded. */
  abstract buildDemo(session: WorkoutProgramSession): ReactNode
  /** Strength records. A coach chooses the athlete first. */
  abstract buildStrength(of: InWorkspace): ReactNode
  abstract buildMeasurements(of: InWorkspace): ReactNode
  /** Orders for programs, both paid and unpaid. */
  abstract buildOrders(orders: OrdersRoute): ReactNode
  /** The list of `buildOrders` as a tab, beside the user's other payments. */
  abstract buildOrdersTab(orders: OrdersRoute): ReactNode
}
