import { localDay } from '@/core/json/calendar_day'
import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'
import type { DashboardStatistics } from './dashboard_statistics'

/** Whose numbers, and of what. */
export interface DashboardScope {
  readonly accountId: string
  readonly categoryId: string
  readonly role: WorkspaceRoleType
}

/** The numbers as they were at a moment, for the day on which the user lived it. */
export interface DashboardSnapshot {
  readonly statistics: DashboardStatistics
  readonly fetchedAtUtc: Date
  /** "2025-03-01" */
  readonly day: string
}

/** What another day was like, nobody wants to know today. */
export const isOfDay = ({ day }: DashboardSnapshot, now: Date): boolean => day === localDay(now)

const lifetime = 10 * 60_000

/** One from the future tells of a clock that was wrong. */
export function isFresh(snapshot: DashboardSnapshot, now: Date): boolean {
  const age = now.getTime() - snapshot.fetchedAtUtc.getTime()
  return isOfDay(snapshot, now) && age >= 0 && age < lifetime
}
