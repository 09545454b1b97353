/** What is asked of the workspace service again and again. */
export type WorkspaceReadKind = 'memberships' | 'openRequests'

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
