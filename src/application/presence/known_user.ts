import type { UserState } from '@/domain/presence/user_state'

/** Whether one user blocks another, as the newest source has it. */
interface Block {
  readonly value: boolean
  /** The number of the source: a higher one is newer. */
  readonly order: number
  /** What the service reads from its tables may be older than the change that it has just told. */
  readonly protectedUntil: number
}

/**
 * What is known of a user, with the age of each piece: answers of the service, live news and refused messages come
 * in any order.
 */
export interface KnownUser {
  readonly presence: { readonly isOnline: boolean; readonly lastSeen: number | null } | null
  /** The number of the last live news of it. */
  readonly presenceOrder: number
  readonly hasBlockedMe: Block | null
  readonly iBlockedPeer: Block | null
  readonly isDeleted: boolean
  readonly keyVersion: number | null
}

/** What keeps the account from writing to a user. It is kept on the device: a failed answer must not open the way. */
export interface Obstacles {
  readonly hasBlockedMe: boolean
  readonly iBlockedPeer: boolean
  readonly isDeleted: boolean
}

/** Null when there are none. */
export function obstaclesOf({ hasBlockedMe, iBlockedPeer, isDeleted }: KnownUser): Obstacles | null {
  const obstacles = {
    hasBlockedMe: hasBlockedMe?.value ?? false,
    iBlockedPeer: iBlockedPeer?.value ?? false,
    isDeleted,
  }
  return Object.values(obstacles).some(Boolean) ? obstacles : null
}

/** Takes what was known at an earlier start. Whatever has been heard since then is newer. */
export function withObstacles(user: KnownUser, kept: Obstacles): KnownUser {
  const block = (value: boolean): Block => ({ value, order: 0, protectedUntil: 0 })
  return {
    ...user,
    hasBlockedMe: user.hasBlockedMe ?? block(kept.hasBlockedMe),
    iBlockedPeer: user.iBlockedPeer ?? block(kept.iBlockedPeer),
    isDeleted: user.isDeleted || (user.hasBlockedMe === null && kept.isDeleted),
  }
}

export const unknownUser: KnownUser = {
  presence: null,
  presenceOrder: 0,
  hasBlockedMe: null,
  iBlockedPeer: null,
  isDeleted: false,
  keyVersion: null,
}

/** Takes what the service has answered to a question with the number `order`. */
export function withAnswer(user: KnownUser, answer: UserState, order: number, now: number): KnownUser {
  const newer = (known: Block | null, value: boolean | null): Block | null => {
    const isOutdated = known !== null && (known.order > order || known.protectedUntil > now)
    return value === null || isOutdated ? known : { value, order, protectedUntil: 0 }
  }
  return {
    ...user,
    presence: user.presenceOrder > order ? user.presence : answer,
    hasBlockedMe: newer(user.hasBlockedMe, answer.hasBlockedMe),
    iBlockedPeer: newer(user.iBlockedPeer, answer.iBlockedPeer),
    isDeleted: answer.isDeleted,
    keyVersion: answer.keyVersion,
  }
}

/** Null as long as nothing at all is known. */
export function stateOf(userId: string, user: KnownUser): UserState | null {
  if (!user.presence && !user.hasBlockedMe && !user.iBlockedPeer) return null
  return {
    userId,
    isOnline: user.presence?.isOnline ?? false,
    lastSeen: user.presence?.lastSeen ?? null,
    hasBlockedMe: user.hasBlockedMe?.value ?? false,
    iBlockedPeer: user.iBlockedPeer?.value ?? null,
    isDeleted: user.isDeleted,
    keyVersion: user.keyVersion,
    blockVerified: user.hasBlockedMe !== null,
    presenceKnown: user.presence !== null,
  }
}

/** Nobody sees when an online user was there last, nor a key. */
export function looksSame(a: UserState | null, b: UserState | null): boolean {
  if (!a || !b) return a === b
  return (
    a.isOnline === b.isOnline &&
    a.hasBlockedMe === b.hasBlockedMe &&
    a.blockVerified === b.blockVerified &&
    a.iBlockedPeer === b.iBlockedPeer &&
    a.presenceKnown === b.presenceKnown &&
    a.isDeleted === b.isDeleted &&
    (b.isOnline || a.lastSeen === b.lastSeen)
  )
}
