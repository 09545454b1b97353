import type { Frame } from '../../frame/service.ts'
import type { State } from '../../frame/state.ts'
import { paymentOf } from '../wallet/payment.ts'
import { bodyMeasurementsOf } from './body_measurement.ts'
import { dayAt, endOf, type Target, targetsOf } from './calendar.ts'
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
  /** Names its order; null for what is free. */
  orderId: string | null
  createdAt: number
  cancellation: { reason: string; userId: string; at: number } | null
  /** Who has put it aside, and when. */
  archivedAt: Record<string, number>
  sessions: Session[]
}

export type Place = Pick<Frame, 'accounts' | 'state' | 'now'>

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

export type Status = 'PendingPayment' | 'Active' | 'Scheduled' | 'Completed' | 'Cancelled' | 'Expired'

export const isPaid = (place: Place, { orderId }: Assignment): boolean =>
  orderId === null || paymentOf(place, orderId)?.status === 'Paid'

export function statusOf(place: Place, assignment: Assignment): Status {
  const today = dayAt(place.now())
  if (assignment.cancellation) return 'Cancelled'
  if (!isPaid(place, assignment)) return 'PendingPayment'
  if (assignment.startDate > today) return 'Scheduled'
  if (progressOf(place.state, assignment).isReached) return 'Completed'
  return (endDateOf(assignment) ?? today) < today ? 'Expired' : 'Active'
}

/** Why the coach no longer looks after the athlete's training; null while the coach does. */
export function personalReasonOf(place: Place, assignment: Assignment): string | null {
  const { coachId: mentorId, athleteId: studentId, categoryId } = assignment
  if (isSelfAssigned(assignment)) return 'self_assigned'
  if (isDeleted(place, studentId)) return 'athlete_deleted'
  if (isDeleted(place, mentorId)) return 'coach_deleted'
  if (assignment.cancellation) return 'cancelled'
  if (!isCoached(place.state, { mentorId, studentId, categoryId })) return 'relationship_ended'
  const status = statusOf(place, assignment)
  if (status === 'Completed') return 'target_reached'
  return status === 'Expired' ? 'calendar_end' : null
}

export const isDeleted = ({ accounts }: Place, userId: string): boolean =>
  (accounts.find(userId)?.deletedAt ?? null) !== null

/** Athletes train what is paid; coaches may record it for them as long as they look after them. */
export const mayTrain = (place: Place, one: Assignment, userId: string): boolean =>
  isPaid(place, one) &&
  (userId === one.athleteId || (userId === one.coachId && personalReasonOf(place, one) === null))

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
