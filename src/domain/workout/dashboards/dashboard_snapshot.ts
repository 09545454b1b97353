import { localDay } from '@/core/json/calendar_day'
import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'
import type { DashboardStatistics } from './dashboard_statistics'

/** Identifies a dashboard: that of an account in one of its roles in a sport. */
export interface DashboardScope {
  readonly accountId: string
  readonly categoryId: string
  readonly role: WorkspaceRoleType
}

/** The numbers of a dashboard as they were fetched, for the user's local day at that time. */
export interface DashboardSnapshot {
  readonly statistics: DashboardStatistics
  readonly fetchedAtUtc: Date
  /** The local day, such as "2025-03-01". */
  readonly day: string
}

/** Numbers about another day must not be shown as those of today. */
export const isOfDay = ({ day }: DashboardSnapshot, now: Date): boolean => day === localDay(now)

const lifetime = 10 * 60_000

/** A snapshot from the future does not count as fresh, because the device's clock was wrong. */
export function isFreshSnapshot(snapshot: DashboardSnapshot, now: Date): boolean {
  const age = now.getTime() - snapshot.fetchedAtUtc.getTime()
  return isOfDay(snapshot, now) && age >= 0 && age < lifetime
}
