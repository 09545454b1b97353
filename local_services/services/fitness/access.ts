import { Refusal } from '../../frame/refusal.ts'
import type { Frame } from '../../frame/service.ts'
import { sports } from '../../people/sports.ts'
import { Training } from '../../people/training.ts'
import { isActiveMember, membershipsOf, type Role, roles } from '../workspace/memberships.ts'
import { MovementLibrary } from './movement_library.ts'

/** In milliseconds: how long it takes until the training service knows a new membership. */
const preparation = 3_000

/** Refuses users who have never been members of the sport, and welcomes new ones. Former members can still read. */
export function enterSport(frame: Frame, userId: string, sportId: string, role?: Role) {
  const own = membershipsOf(frame, userId).filter(
    (membership) => membership.sportId === sportId && (role === undefined || membership.role === role),
  )
  if (own.length === 0) throw new Refusal('errors.forbidden', 403)
  if (own.every(({ activatedAt }) => activatedAt + preparation > frame.now())) {
    throw new Refusal('workspace_access_provisioning', 403)
  }
  const training = new Training(frame)
  for (const membership of own) training.welcome(userId, membership)
}

/** Refuses the request if the user has no active membership. */
export function checkMembership(frame: Frame, userId: string, sportId: string, role: Role) {
  if (!isActiveMember(frame, userId, sportId, role)) throw new Refusal('sports.subscription_renewal_required')
}

/** Returns the coach's library for a group of sports. Changes need an active membership in one of them. */
export function enterLibrary(
  frame: Frame,
  userId: string,
  groupId: string,
  isChange: boolean,
): MovementLibrary {
  const library = new MovementLibrary(frame.state, userId, groupId)
  const inGroup = sports.filter(({ group }) => group.id === groupId)
  const coached = membershipsOf(frame, userId).filter(
    ({ role, sportId }) => role === roles.mentor && inGroup.some(({ id }) => id === sportId),
  )
  if (coached.length === 0) throw new Refusal('errors.forbidden', 403)
  if (isChange && !coached.some(({ periodEnd }) => periodEnd > frame.now())) {
    throw new Refusal('sports.subscription_renewal_required')
  }
  return library
}
