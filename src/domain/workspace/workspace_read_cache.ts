/** What is asked of the workspace service again and again. */
export const workspaceReadKinds = ['memberships', 'openRequests'] as const

export type WorkspaceReadKind = (typeof workspaceReadKinds)[number]

/** How recent the last answer of one kind is. */
export interface WorkspaceReadCache {
  fetchedAtUtc: Date | null
  attemptedAtUtc: Date | null
  /** Something has changed since. */
  dirty: boolean
  /** How many requests are open; only for that kind. */
  count: number | null
  /** The push messages that have been taken into account. */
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

/** Good enough not to ask again. */
export const isFresh = ({ dirty, fetchedAtUtc }: WorkspaceReadCache, now: number): boolean =>
  !dirty && isWithin(fetchedAtUtc, now, 3_600_000)

/** Asked a moment ago: a service that failed is left in peace. */
export const isCoolingDown = ({ attemptedAtUtc }: WorkspaceReadCache, now: number): boolean =>
  isWithin(attemptedAtUtc, now, 60_000)

/** What is known is out of date. A push message is named, so that it counts only once. */
export function outdated(cache: WorkspaceReadCache, notificationId?: string): WorkspaceReadCache {
  const notificationIds = notificationId
    ? [...cache.notificationIds, notificationId].slice(-64)
    : cache.notificationIds
  return { ...cache, notificationIds, dirty: true, attemptedAtUtc: null }
}
