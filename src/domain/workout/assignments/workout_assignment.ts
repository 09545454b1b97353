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

/** Where a program is on its way, for lists that show one part of them. */
export const statusGroups = {
  current: ['active', 'scheduled', 'paused', 'pendingPayment'],
  past: ['completed', 'cancelled', 'expired', 'refunded'],
} as const satisfies Record<string, readonly WorkoutAssignmentStatus[]>

export type StatusGroup = keyof typeof statusGroups

export const isPast = (status: WorkoutAssignmentStatus): boolean =>
  statusGroups.past.some((past) => past === status)

/** What a list and the opened assignment both tell. */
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
  /** Its program is stored on this device, so its sessions can be run without a network. */
  readonly offlineReady: boolean
}

/** A program given to one athlete: a copy of the coach's, which later changes of the original do not reach. */
export interface WorkoutAssignmentDetails extends AssignmentSummary, ProgramSchedule {
  readonly sessions: readonly WorkoutProgramSession[]
  /** The names of those that have come damaged. */
  readonly unreadableSessions: readonly string[]
  readonly coachId: string | null
  /** The user may run its sessions. */
  readonly canExecute: boolean
  /** The user may change its status. */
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

/** Its athlete has to pay for it before anything else. */
export const isUnpaid = ({ status, isSelfAssigned }: AssignmentSummary): boolean =>
  status === 'pendingPayment' && !isSelfAssigned

/** Whether the user may cancel it: the only change of status that a coach can make. */
export function canCancel({ canManage, status }: WorkoutAssignmentDetails): boolean {
  return canManage && (status === 'active' || status === 'scheduled')
}
