import { randomUUID } from 'node:crypto'
import { found, Refusal } from '../../frame/refusal.ts'
import type { Frame } from '../../frame/service.ts'
import type { State } from '../../frame/state.ts'
import { paymentOf } from '../wallet/payment.ts'
import { isActiveMember } from '../workspace/memberships.ts'
import { bodyMeasurementsOf } from './body_measurement.ts'
import { dayAt, endOf } from './calendar.ts'
import { oneRepMaxesOf } from './one_rep_max.ts'
import type { Program } from './program.ts'
import { identify, type Schedule, type Session } from './program_tree.ts'
import { progressOf } from './progress.ts'
import { isCoached } from './relationship.ts'

/** A program that is assigned to an athlete: a copy, whose parts have ids of their own. */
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
  /** The id of the order that has to be paid; null if the program is free. */
  orderId: string | null
  createdAt: number
  cancellation: { reason: string; userId: string; at: number } | null
  /** By the user's id: when this user has archived the assignment. */
  archivedAt: Record<string, number>
  sessions: Session[]
}

export type Place = Pick<Frame, 'accounts' | 'state' | 'now'>

export const assignmentsIn = (state: State) => state.table<Assignment>('workout_assignments')

/** Returns the assignment, but only to its athlete and its coach. */
export function assignmentFor(state: State, userId: string, id: string | undefined): Assignment {
  const assignment = found(assignmentsIn(state).get(id ?? ''))
  if (assignment.athleteId !== userId && assignment.coachId !== userId) {
    throw new Refusal('errors.forbidden', 403)
  }
  return assignment
}

export const isSelfAssigned = ({ coachId, athleteId }: Assignment) => coachId === athleteId

export const endDateOf = (assignment: Assignment): string | null =>
  assignment.chosenEndDate ?? endOf(assignment, assignment.startDate)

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

/** Returns why the coach does not supervise the athlete's training; null while the coach does. */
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

/** Whether the user may report results: the athlete, and the coach while supervising, once the program is paid. */
export const mayReport = (place: Place, one: Assignment, userId: string): boolean =>
  isPaid(place, one) &&
  (userId === one.athleteId || (userId === one.coachId && personalReasonOf(place, one) === null))

/** Whether the user may start a session, which needs an active membership. Results can be reported without one. */
export const mayTrain = (place: Place, one: Assignment, userId: string): boolean =>
  mayReport(place, one, userId) && isActiveMember(place, userId, one.categoryId)

/** The athlete's latest one-rep maxima and body weight, from which relative loads are calculated. */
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

type Terms = Pick<
  Assignment,
  'athleteId' | 'categoryId' | 'name' | 'amount' | 'startDate' | 'chosenEndDate' | 'createdAt'
>

/** Returns a copy of the program for one athlete. If it costs something, it has an order that must be paid first. */
export function assign(program: Program, terms: Terms): Assignment {
  const { id: programId, ownerId: coachId, scheduleType, intervalDays, repeatWeeks, rotationCount } = program
  return {
    ...terms,
    id: randomUUID(),
    programId,
    coachId,
    orderId: terms.amount > 0 ? randomUUID() : null,
    cancellation: null,
    archivedAt: {},
    scheduleType,
    intervalDays,
    repeatWeeks,
    rotationCount,
    sessions: identify(program.sessions),
  }
}
