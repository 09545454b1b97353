import type { UserState } from '@/domain/presence/user_state'

/** Whether one user blocks another, according to the newest source. */
interface Block {
  readonly value: boolean
  /** The number of the source: a higher one is newer. */
  readonly order: number
  /** In milliseconds: until then, answers of the service are ignored, as they may be older than this live report. */
  readonly protectedUntil: number
}

/**
 * What is known about a user, and how new each part is, because answers of the service, live events and refused
 * messages arrive in any order.
 */
export interface KnownUser {
  readonly presence: { readonly isOnline: boolean; readonly lastSeen: number | null } | null
  /** The number of the last live event about the presence. */
  readonly presenceOrder: number
  readonly hasBlockedMe: Block | null
  readonly iBlockedPeer: Block | null
  readonly isDeleted: boolean
  readonly keyVersion: number | null
}

/** Reasons why the account cannot write to a user. Stored on the device, in case the service does not answer. */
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

/** Adds the obstacles that an earlier start has stored. Whatever was learned since this start is newer and stays. */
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

/** Applies the service's answer to the request with the number `order`, except where something newer is known. */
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

/** Whether both states look the same on screen, where keys never appear, nor `lastSeen` for a user who is online. */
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
