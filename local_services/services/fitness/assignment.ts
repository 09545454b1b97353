import type { Frame } from '../../frame/service.ts'
import type { State } from '../../frame/state.ts'
import { bodyMeasurementsOf } from './body_measurement.ts'
import { endOf, type Target, targetsOf } from './calendar.ts'
import { oneRepMaxesOf } from './one_rep_max.ts'
import type { Schedule, Session } from './program_tree.ts'
import { isCoached } from './relationship.ts'
import { type Run, runsOf } from './run.ts'

/** A program in the hands of one athlete: a copy that stays as it is when the coach goes on writing. */
export interface Assignment extends Schedule {
  id: string
  programId: string
  coachId: string
  athleteId: string
  categoryId: string
  name: string
  /** In toman. */
  amount: number
  startDate: string
  /** Chosen by the coach, for flexible programs only. */
  chosenEndDate: string | null
  phase: 'PendingPayment' | 'Running' | 'Cancelled' | 'Refunded'
  createdAt: number
  cancellation: { reason: string; userId: string; at: number } | null
  /** Who has put it aside, and when. */
  archivedAt: Record<string, number>
  sessions: Session[]
}

export const assignmentsIn = (state: State) => state.table<Assignment>('workout_assignments')

export const isSelfAssigned = ({ coachId, athleteId }: Assignment) => coachId === athleteId

export const endDateOf = (assignment: Assignment): string | null =>
  assignment.chosenEndDate ?? endOf(assignment, assignment.startDate)

/** How far the athlete has come. */
export interface Progress {
  runs: Run[]
  targets: Target[] | null
  /** What the program wants and nobody has trained yet. */
  open: Target[]
  isReached: boolean
}

export function progressOf(state: State, assignment: Assignment): Progress {
  const runs = runsOf(state, assignment.id)
  const targets = targetsOf(assignment)
  const isDone = ({ sessionId, ordinal }: Target) =>
    runs.some((run) => run.assignedWorkoutSessionId === sessionId && run.targetOrdinal === ordinal)
  const open = targets?.filter((target) => !isDone(target)) ?? []
  return { runs, targets, open, isReached: targets !== null && open.length === 0 }
}

export type Status =
  'PendingPayment' | 'Active' | 'Scheduled' | 'Completed' | 'Cancelled' | 'Expired' | 'Refunded'

export function statusOf(state: State, assignment: Assignment, today: string): Status {
  if (assignment.phase !== 'Running') return assignment.phase
  if (assignment.startDate > today) return 'Scheduled'
  if (progressOf(state, assignment).isReached) return 'Completed'
  return (endDateOf(assignment) ?? today) < today ? 'Expired' : 'Active'
}

/** Why the coach no longer looks after the athlete's training; null while the coach does. */
export function personalReasonOf(
  { state, accounts }: Pick<Frame, 'state' | 'accounts'>,
  assignment: Assignment,
  today: string,
): string | null {
  const { coachId: mentorId, athleteId: studentId, categoryId } = assignment
  if (isSelfAssigned(assignment)) return 'self_assigned'
  if (isDeleted(accounts, studentId)) return 'athlete_deleted'
  if (isDeleted(accounts, mentorId)) return 'coach_deleted'
  if (assignment.phase === 'Cancelled') return 'cancelled'
  if (!isCoached(state, { mentorId, studentId, categoryId })) return 'relationship_ended'
  const status = statusOf(state, assignment, today)
  if (status === 'Completed') return 'target_reached'
  return status === 'Expired' ? 'calendar_end' : null
}

export const isDeleted = (accounts: Frame['accounts'], userId: string): boolean =>
  (accounts.find(userId)?.deletedAt ?? null) !== null

/** Athletes train what is paid; coaches may record it for them as long as they look after them. */
export function mayTrain(
  frame: Pick<Frame, 'state' | 'accounts'>,
  one: Assignment,
  userId: string,
  today: string,
) {
  if (one.phase === 'PendingPayment' || one.phase === 'Refunded') return false
  return userId === one.athleteId || (userId === one.coachId && personalReasonOf(frame, one, today) === null)
}

/** The newest strength and weight of the athlete, from which relative loads are worked out. */
export function strengthOf(state: State, { athleteId, categoryId }: Assignment) {
  const maxima = oneRepMaxesOf(state, athleteId, categoryId).toReversed()
  const weighed = bodyMeasurementsOf(state, athleteId, categoryId).find(({ weightKg }) => weightKg)
  return {
    oneRepMaxes: Object.fromEntries(maxima.map(({ movementId, valueKg }) => [movementId, valueKg])),
    oneRepMaxMeasuredAt: Object.fromEntries(
      maxima.map(({ movementId, measuredAtUtc }) => [movementId, measuredAtUtc]),
    ),
    bodyWeightKg: weighed?.weightKg ?? null,
    bodyWeightMeasuredAt: weighed ? `${weighed.date}T00:00:00.000Z` : null,
  }
}
