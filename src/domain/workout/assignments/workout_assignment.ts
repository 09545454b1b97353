import type { LoadBasis } from '../programs/prescription'
import type { ProgramSchedule } from '../programs/program_schedule'
import type { WorkoutProgramSession } from '../programs/program_tree'

export type WorkoutAssignmentStatus =
  | 'pendingPayment'
  | 'active'
  | 'scheduled'
  | 'paused'
  | 'completed'
  | 'cancelled'
  | 'expired'
  | 'refunded'
  | 'unknown'

/** The statuses of present and past assignments, for lists that show only one of the two groups. */
export const statusGroups = {
  current: ['active', 'scheduled', 'paused', 'pendingPayment'],
  past: ['completed', 'cancelled', 'expired', 'refunded'],
} as const satisfies Record<string, readonly WorkoutAssignmentStatus[]>

export type StatusGroup = keyof typeof statusGroups

export const isPast = (status: WorkoutAssignmentStatus): boolean =>
  statusGroups.past.some((past) => past === status)

/** The fields that an assignment has both in a list and when it is opened. */
interface AssignmentSummary {
  readonly id: string
  readonly athleteId: string
  readonly categoryId: string | null
  readonly name: string
  readonly status: WorkoutAssignmentStatus
  readonly startDate: Date | null
  readonly endDate: Date | null
  readonly isSelfAssigned: boolean
  readonly coachAccountDeleted: boolean
  readonly athleteAccountDeleted: boolean
}

/** An assignment in a list. */
export interface WorkoutAssignment extends AssignmentSummary {
  readonly completedSessionCount: number
  readonly executionCount: number
  readonly isArchived: boolean
  readonly archivedAtUtc: Date | null
  /** Whether the program is stored on this device, so that its sessions can be run offline. */
  readonly offlineReady: boolean
}

/** A program that was assigned to an athlete. It is a copy: later changes of the coach's program do not reach it. */
export interface WorkoutAssignmentDetails extends AssignmentSummary, ProgramSchedule {
  readonly sessions: readonly WorkoutProgramSession[]
  /** The names of sessions that could not be read. */
  readonly unreadableSessions: readonly string[]
  readonly coachId: string | null
  /** Whether the user may run the sessions. */
  readonly canExecute: boolean
  /** Whether the user may change the status. */
  readonly canManage: boolean
  readonly canContinuePersonally: boolean
  readonly supervisionStatus: string | null
  readonly supervisionEndReason: string | null
  readonly supervisionEndsAtUtc: Date | null
  readonly cancellationReason: string | null
  readonly cancelledByUserId: string | null
  readonly cancelledAtUtc: Date | null
  /** The athlete's present measurements; a run keeps those with which it began. */
  readonly basis: LoadBasis
  readonly bodyWeightMeasuredAt: Date | null
  readonly oneRepMaxMeasuredAt: ReadonlyMap<string, Date>
}

export interface WorkoutAssignmentProgress {
  readonly totalSessions: number
  readonly completedSessions: number
  readonly completionPercent: number
  readonly nextSessionDate: Date | null
  readonly nextSessionId: string | null
  readonly nextSessionName: string | null
  readonly currentWeek: number | null
  readonly targetSessions: number | null
  readonly endedTargetSessions: number
  readonly completeTargetSessions: number
  readonly incompleteSessions: number
  readonly extraSessions: number
  readonly targetReached: boolean
  readonly suggestedEndDate: Date | null
}

/** Whether the athlete has to pay for the program before using it. */
export const isUnpaid = ({ status, isSelfAssigned }: AssignmentSummary): boolean =>
  status === 'pendingPayment' && !isSelfAssigned

/** Whether the user may cancel the assignment, which is the only change of its status that a coach can make. */
export function canCancel({ canManage, status }: WorkoutAssignmentDetails): boolean {
  return canManage && (status === 'active' || status === 'scheduled')
}
