import {
  anyInteger,
  anyNumber,
  anyText,
  dateTime,
  filledText,
  integer,
  isTrue,
  type JsonField,
  type JsonReader,
  mapOf,
  number,
  objectInEitherCase,
  orNull,
  record,
} from '@/core/json/json_reader'
import { page } from '@/core/json/page'
import type { AssignmentSchedule, WorkoutPricing } from '@/domain/workout/assignments/new_assignment'
import type {
  WorkoutAssignment,
  WorkoutAssignmentDetails,
  WorkoutAssignmentProgress,
  WorkoutAssignmentStatus,
} from '@/domain/workout/assignments/workout_assignment'
import type { LoadBasis } from '@/domain/workout/programs/prescription'
import { readSessionsApart } from '../programs/program_tree_dto'

const statuses = new Map<string, WorkoutAssignmentStatus>([
  ['pendingpayment', 'pendingPayment'],
  ['active', 'active'],
  ['scheduled', 'scheduled'],
  ['paused', 'paused'],
  ['completed', 'completed'],
  ['cancelled', 'cancelled'],
  ['canceled', 'cancelled'],
  ['expired', 'expired'],
  ['refunded', 'refunded'],
])

export const assignmentStatus: JsonReader<WorkoutAssignmentStatus> = (value, name) =>
  statuses.get(anyText(value, name).trim().toLowerCase()) ?? 'unknown'

/** Reads an object whose keys are the ids of movements. Anything else counts as an empty object. */
const byMovement =
  <T>(read: JsonReader<T>): JsonReader<ReadonlyMap<string, T>> =>
  (value, name) =>
    new Map(Object.entries(mapOf(read)(orNull(record)(value) ?? {}, name)))

const readSummary = (field: JsonField) => ({
  id: field('id', anyText, ''),
  athleteId: field('athleteId', anyText, ''),
  categoryId: field('categoryId', filledText, null),
  name: field('name', anyText, ''),
  status: field('status', assignmentStatus, 'unknown'),
  startDate: field('startDate', orNull(dateTime), null),
  endDate: field('endDate', orNull(dateTime), null),
  isSelfAssigned: field('isSelfAssigned', isTrue),
  coachAccountDeleted: field('coachAccountDeleted', isTrue),
  athleteAccountDeleted: field('athleteAccountDeleted', isTrue),
})

export const readLoadBasis = objectInEitherCase<LoadBasis>((field) => ({
  bodyWeightKg: field('bodyWeightKg', orNull(anyNumber), null),
  oneRepMaxes: field('oneRepMaxes', byMovement(number), new Map()),
}))

export const readAssignmentDetails = objectInEitherCase<WorkoutAssignmentDetails>((field, json) => ({
  ...readSummary(field),
  ...field('sessions', readSessionsApart, { sessions: [], unreadableSessions: [] }),
  coachId: field('coachId', filledText, null),
  scheduleType: field('scheduleType', anyText, '') || 'Flexible',
  intervalDays: field('intervalDays', orNull(anyInteger), null),
  repeatWeeks: field('repeatWeeks', orNull(anyInteger), null),
  rotationCount: field('rotationCount', orNull(anyInteger), null),
  canExecute: field('canExecute', isTrue),
  canManage: field('canManage', isTrue),
  canContinuePersonally: field('canContinuePersonally', isTrue),
  supervisionStatus: field('supervisionStatus', filledText, null),
  supervisionEndReason: field('supervisionEndReason', filledText, null),
  supervisionEndsAtUtc: field('supervisionEndsAtUtc', orNull(dateTime), null),
  cancellationReason: field('cancellationReason', filledText, null),
  cancelledByUserId: field('cancelledByUserId', filledText, null),
  cancelledAtUtc: field('cancelledAtUtc', orNull(dateTime), null),
  basis: readLoadBasis(json),
  bodyWeightMeasuredAt: field('bodyWeightMeasuredAt', orNull(dateTime), null),
  oneRepMaxMeasuredAt: field('oneRepMaxMeasuredAt', byMovement(dateTime), new Map()),
}))

/** `offlineReady` is set later, because only the device knows it. */
const readAssignment = objectInEitherCase<WorkoutAssignment>((field) => ({
  ...readSummary(field),
  completedSessionCount: field('completedSessionCount', orNull(anyInteger), null) ?? 0,
  executionCount: field('executionCount', orNull(anyInteger), null) ?? 0,
  isArchived: field('isArchived', isTrue),
  archivedAtUtc: field('archivedAtUtc', orNull(dateTime), null),
  offlineReady: false,
}))

export const readAssignmentPage = page(readAssignment)

const noId = '00000000-0000-0000-0000-000000000000'

const count = (field: JsonField, key: string) => field(key, orNull(anyInteger), null) ?? 0

export const readAssignmentProgress = objectInEitherCase<WorkoutAssignmentProgress>((field) => {
  const nextSessionId = field('nextSessionId', filledText, null)
  return {
    totalSessions: count(field, 'totalSessions'),
    completedSessions: count(field, 'completedSessions'),
    completionPercent: field('completionPercent', number, 0),
    nextSessionDate: field('nextSessionDate', orNull(dateTime), null),
    nextSessionId: nextSessionId === noId ? null : nextSessionId,
    nextSessionName: field('nextSessionName', anyText, null),
    currentWeek: field('currentWeek', orNull(anyInteger), null),
    targetSessions: field('targetSessions', orNull(anyInteger), null),
    endedTargetSessions: count(field, 'endedTargetSessions'),
    completeTargetSessions: count(field, 'completeTargetSessions'),
    incompleteSessions: count(field, 'incompleteSessions'),
    extraSessions: count(field, 'extraSessions'),
    targetReached: field('targetReached', anyText, '').toLowerCase() === 'true',
    suggestedEndDate: field('suggestedEndDate', orNull(dateTime), null),
  }
})

export const readSchedule = objectInEitherCase<AssignmentSchedule>((field) => ({
  targetSessions: field('targetSessions', orNull(anyInteger), null),
  suggestedEndDate: field('suggestedEndDate', orNull(dateTime), null),
}))

/** Without a maximum amount, only free programs can be assigned. */
export const readPricing = objectInEitherCase<WorkoutPricing>((field) => ({
  commissionRatePercent: field('commissionRatePercent', number, 0),
  minimumPaidAmount: field('minimumPaidAmount', integer, 0),
  maximumAmount: field('maximumAmount', integer, 0),
}))
