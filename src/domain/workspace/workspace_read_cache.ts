/** The answers of the workspace service for which a `WorkspaceReadCache` is stored. */
export const workspaceReadKinds = ['memberships', 'openRequests'] as const

export type WorkspaceReadKind = (typeof workspaceReadKinds)[number]

/** How old the stored answer of one kind is, and whether it is still valid. */
export interface WorkspaceReadCache {
  fetchedAtUtc: Date | null
  attemptedAtUtc: Date | null
  /** Something may have changed since the answer was fetched. */
  dirty: boolean
  /** The number of open requests; null for memberships, and until it is known. */
  count: number | null
  /** The ids of the latest notifications that have marked the answer as outdated. */
  notificationIds: readonly string[]
}

export const dirtyReadCache: WorkspaceReadCache = {
  fetchedAtUtc: null,
  attemptedAtUtc: null,
  dirty: true,
  count: null,
  notificationIds: [],
}

const isWithin = (moment: Date | null, now: number, milliseconds: number): boolean => {
  const passed = now - (moment?.getTime() ?? Number.NaN)
  return passed >= 0 && passed < milliseconds
}

/** Whether the stored answer can be used without asking the service again. */
export const isFresh = ({ dirty, fetchedAtUtc }: WorkspaceReadCache, now: number): boolean =>
  !dirty && isWithin(fetchedAtUtc, now, 3_600_000)

/** Whether the last attempt was less than a minute ago, so that a failing service is not asked again at once. */
export const isCoolingDown = ({ attemptedAtUtc }: WorkspaceReadCache, now: number): boolean =>
  isWithin(attemptedAtUtc, now, 60_000)

/** Marks the stored answer as outdated. The id of a notification is kept, so that it counts only once. */
export function outdated(cache: WorkspaceReadCache, notificationId?: string): WorkspaceReadCache {
  const notificationIds = notificationId
    ? [...cache.notificationIds, notificationId].slice(-64)
    : cache.notificationIds
  return { ...cache, notificationIds, dirty: true, attemptedAtUtc: null }
}
