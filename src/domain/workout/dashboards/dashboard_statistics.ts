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

/** What a coach sees at once. */
export type MentorStatistics = Readonly<Record<(typeof mentorCounts)[number], number>> & {
  readonly role: 'mentor'
}

/** What an athlete sees at once. */
export type MemberStatistics = Readonly<Record<(typeof memberCounts)[number], number>> & {
  readonly role: 'member'
  readonly todaySession: MemberDailySession | null
}

export type DashboardStatistics = MentorStatistics | MemberStatistics

/** How far a session of a day is. The places are the numbers of the service, the names are the ends of text keys. */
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

/** Something that a coach's athlete has done or is to do. */
export interface MentorDashboardActivity {
  readonly assignmentId: string
  readonly athleteId: string
  readonly programName: string
  readonly sessionId: string | null
  readonly sessionName: string | null
  readonly date: Date
  readonly status: MemberDailySession['status']
}
