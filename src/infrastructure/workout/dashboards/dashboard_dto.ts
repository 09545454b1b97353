import { FormatException } from '@/core/exceptions/format_exception'
import {
  anyText,
  dateTime,
  integer,
  type JsonField,
  type JsonReader,
  type JsonRecord,
  number,
  object,
  text,
} from '@/core/json/json_reader'
import { page } from '@/core/json/page'
import type { DashboardSnapshot } from '@/domain/workout/dashboards/dashboard_snapshot'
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

/** Throws for a number that is not a valid count, because it would be shown as one. */
const count: JsonReader<number> = (value, name) => {
  const read = number(value, name)
  if (!Number.isInteger(read) || read < 0 || read > 2 ** 31 - 1)
    throw new FormatException(`Missing or invalid dashboard statistic: ${name}`)
  return read
}

const countsOf = <Name extends string>(names: readonly Name[], field: JsonField) =>
  // The cast is safe, because the object is built from all names of the type.
  Object.fromEntries(names.map((name) => [name, field(name, count)])) as Record<Name, number>

const dailyStatus: JsonReader<MemberDailySession['status']> = (value, name) => {
  const status = dailySessionStatuses[number(value, name)]
  if (!status) throw new FormatException('Invalid daily session status')
  return status
}

const readDailySession = object<MemberDailySession>((field) => ({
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

/** The version of the format in which the numbers are stored. */
const versions = { mentor: 1, member: 2 } as const

/** Throws for numbers that were stored in another format. */
export const readSnapshot = (role: WorkspaceRoleType): JsonReader<DashboardSnapshot> =>
  object((field) => {
    if (field('version', number) !== versions[role]) throw new FormatException('Another version')
    return {
      statistics: field('counts', readDashboardStatistics(role)),
      fetchedAtUtc: field('fetchedAtUtc', dateTime),
      day: field('referenceDate', text),
    }
  })

export function snapshotToJson({ statistics, fetchedAtUtc, day }: DashboardSnapshot): JsonRecord {
  const { role, ...counts } = statistics
  return {
    version: versions[role],
    counts:
      'todaySession' in counts ? { ...counts, todaySession: sessionToJson(counts.todaySession) } : counts,
    fetchedAtUtc: fetchedAtUtc.toISOString(),
    referenceDate: day,
  }
}

function sessionToJson(session: MemberDailySession | null): JsonRecord | null {
  if (!session) return null
  const { date, status, ...rest } = session
  return { ...rest, date: date.toISOString(), statusRank: dailySessionStatuses.indexOf(status) }
}

export const readDailySessionPage = page(readDailySession)

const readActivityItems = page(
  object<MentorDashboardActivity>((field) => ({
    assignmentId: field('assignmentId', text),
    athleteId: field('athleteId', text),
    programName: field('programName', text),
    sessionId: field('sessionId', anyText, null),
    sessionName: field('sessionName', anyText, null),
    date: field('date', dateTime),
    status: field(
      'status',
      (value) => dailySessionStatuses.find((status) => status === value) ?? 'NotStarted',
    ),
  })),
)

export const readActivityPage = object((field, json) => ({
  ...readActivityItems(json),
  total: field('total', integer),
}))
