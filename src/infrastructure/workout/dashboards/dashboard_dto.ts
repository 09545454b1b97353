import { FormatException } from '@/core/exceptions/format_exception'
import {
  anyText,
  dateTime,
  integer,
  type JsonField,
  type JsonReader,
  number,
  object,
  text,
} from '@/core/json/json_reader'
import { page } from '@/core/json/page'
import {
  type DashboardStatistics,
  dailySessionStatuses,
  type MemberDailySession,
  type MentorDashboardActivity,
  memberCounts,
  mentorCounts,
} from '@/domain/workout/dashboards/dashboard_statistics'
import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'
import { assignmentStatus } from '../assignments/workout_assignment_dto'

/** A number that is none of these would be shown as one. */
const count: JsonReader<number> = (value, name) => {
  const read = number(value, name)
  if (!Number.isInteger(read) || read < 0 || read > 2 ** 31 - 1)
    throw new FormatException(`Missing or invalid dashboard statistic: ${name}`)
  return read
}

const countsOf = <Name extends string>(names: readonly Name[], field: JsonField) =>
  // Built from the very names that the type is made of.
  Object.fromEntries(names.map((name) => [name, field(name, count)])) as Record<Name, number>

const dailyStatus: JsonReader<MemberDailySession['status']> = (value, name) => {
  const status = dailySessionStatuses[number(value, name)]
  if (!status) throw new FormatException('Invalid daily session status')
  return status
}

export const readDailySession = object<MemberDailySession>((field) => ({
  assignmentId: field('assignmentId', text),
  programName: field('programName', text),
  sessionId: field('sessionId', text),
  sessionName: field('sessionName', text),
  date: field('date', dateTime),
  status: field('statusRank', dailyStatus),
  assignmentStatus: field('assignmentStatus', assignmentStatus),
}))

export const readDashboardStatistics = (role: WorkspaceRoleType): JsonReader<DashboardStatistics> =>
  object((field) =>
    role === 'mentor'
      ? { role, ...countsOf(mentorCounts, field) }
      : {
          role,
          ...countsOf(memberCounts, field),
          todaySession: field('todaySession', readDailySession, null),
        },
  )

export const readDailySessionPage = page(readDailySession)

const readActivityItems = page(
  object<MentorDashboardActivity>((field) => ({
    assignmentId: field('assignmentId', text),
    athleteId: field('athleteId', text),
    programName: field('programName', text),
    sessionId: field('sessionId', anyText, null),
    sessionName: field('sessionName', anyText, null),
    date: field('date', dateTime),
    status: field('status', text),
  })),
)

export const readActivityPage = object((field, json) => ({
  ...readActivityItems(json),
  total: field('total', integer),
}))
