/** What an account may know of another user at the moment. */
export interface UserState {
  readonly userId: string
  readonly isOnline: boolean
  /** Milliseconds since 1970; null while online, and when the service does not tell. */
  readonly lastSeen: number | null
  readonly hasBlockedMe: boolean
  readonly iBlockedPeer: boolean | null
  readonly isDeleted: boolean
  /** The version of the user's latest key. */
  readonly keyVersion: number | null
  /** `hasBlockedMe` comes from the service, or from a refused message. */
  readonly blockVerified: boolean
  /** `isOnline` and `lastSeen` come from the service. */
  readonly presenceKnown: boolean
}

/** Between users of whom one has blocked the other there are no photos, and none of deleted ones. */
export function hidesPhoto({ hasBlockedMe, iBlockedPeer, isDeleted }: UserState): boolean {
  return hasBlockedMe || iBlockedPeer === true || isDeleted
}
