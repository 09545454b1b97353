/** What an account may know of another user at the moment. */
export interface UserState {
  readonly userId: string
  readonly isOnline: boolean
  /** In milliseconds since the epoch; null if it is unknown. Does not matter while the user is online. */
  readonly lastSeen: number | null
  readonly hasBlockedMe: boolean
  readonly iBlockedPeer: boolean | null
  readonly isDeleted: boolean
  /** The version of the user's latest key. */
  readonly keyVersion: number | null
  /** Whether `hasBlockedMe` is known. If not, `hasBlockedMe` is false. */
  readonly blockVerified: boolean
  /** Whether `isOnline` is known. If not, `isOnline` is false and `lastSeen` is null. */
  readonly presenceKnown: boolean
}

/** Whether the user's photo is hidden, because one of the two has blocked the other, or because the user is deleted. */
export function hidesPhoto({ hasBlockedMe, iBlockedPeer, isDeleted }: UserState): boolean {
  return hasBlockedMe || iBlockedPeer === true || isDeleted
}
