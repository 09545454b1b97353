import type { WorkoutAssignmentStatus } from '../assignments/workout_assignment'

export const mentorCounts = [
  'activeAthletes',
  'activeOnlyAssignments',
  'activePrograms',
  'expiringAssignments',
  'todaySessions',
  'todayCompleted',
  'tomorrowSessions',
  'tomorrowCompleted',
  'awaitingPaymentOrders',
  'failedPaymentOrders',
] as const

export const memberCounts = [
  'activeAssignmentCount',
  'completedSessionCount',
  'executionCount',
  'todaySessionCount',
  'todayCompletedCount',
  'pendingOrderCount',
] as const

/** The numbers on a coach's dashboard. */
export type MentorStatistics = Readonly<Record<(typeof mentorCounts)[number], number>> & {
  readonly role: 'mentor'
}

/** The numbers on an athlete's dashboard. */
export type MemberStatistics = Readonly<Record<(typeof memberCounts)[number], number>> & {
  readonly role: 'member'
  readonly todaySession: MemberDailySession | null
}

export type DashboardStatistics = MentorStatistics | MemberStatistics

/** The states of a session on a day. The service sends their names or indexes, and text keys end with the names. */
export const dailySessionStatuses = [
  'NotStarted',
  'InProgress',
  'Skipped',
  'Incomplete',
  'Completed',
] as const

/** A session that an athlete has on a day. */
export interface MemberDailySession {
  readonly assignmentId: string
  readonly programName: string
  readonly sessionId: string
  readonly sessionName: string
  readonly date: Date
  readonly status: (typeof dailySessionStatuses)[number]
  readonly assignmentStatus: WorkoutAssignmentStatus
}

/** A session of one of the coach's athletes or, without a session, a program of theirs that ends soon. */
export interface MentorDashboardActivity {
  readonly assignmentId: string
  readonly athleteId: string
  readonly programName: string
  readonly sessionId: string | null
  readonly sessionName: string | null
  readonly date: Date
  readonly status: MemberDailySession['status']
}
