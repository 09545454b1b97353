import { Refusal } from '../../frame/refusal.ts'
import type { Frame } from '../../frame/service.ts'
import { sports } from '../../people/sports.ts'
import { Training } from '../../people/training.ts'
import { isActiveMember, membershipsOf, type Role, roles } from '../workspace/memberships.ts'
import { MovementLibrary } from './movement_library.ts'

/** How long it takes until a new membership is known here. */
const preparation = 3_000

/** Lets in who belongs to the sport or once did: what is there can still be read when the membership has ended. */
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

/** Refuses changes to those whose membership has ended. */
export function checkMembership(frame: Frame, userId: string, sportId: string, role: Role) {
  if (!isActiveMember(frame, userId, sportId, role)) throw new Refusal('sports.subscription_renewal_required')
}

/** The coach's movements and programs for a group: open to change while one of its sports is paid. */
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
