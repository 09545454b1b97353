import type { Frame, Service } from '../../frame/service.ts'
import { athlete, coach, friend } from '../../people/first_people.ts'
import { allSports, bodybuilding, type Sport, sports } from '../../people/sports.ts'

export const roles = { member: 1, mentor: 2 } as const
export type Role = (typeof roles)[keyof typeof roles]

export interface Membership {
  sportId: string
  role: Role
  /** Milliseconds since the epoch. */
  activatedAt: number
  periodEnd: number
}

type World = Pick<Frame, 'state' | 'now'>

const day = 24 * 3_600_000
const [, , fitness = bodybuilding, , swimming = bodybuilding] = sports

/** Returns the memberships of a user, in the order in which they began. */
export function membershipsOf({ state, now }: World, userId: string): Membership[] {
  const lasting = (sport: Sport, role: Role, from: number, to: number): Membership => ({
    sportId: sport.id,
    role,
    activatedAt: now() + from * day,
    periodEnd: now() + to * day,
  })
  const all = state.table<Membership[]>('memberships', [
    [coach.id, [lasting(bodybuilding, roles.mentor, -200, 165), lasting(fitness, roles.mentor, -20, 10)]],
    [athlete.id, [lasting(bodybuilding, roles.member, -80, 100), lasting(swimming, roles.member, -60, -30)]],
    // The friend (Mina) is a coach and a member in every sport, so that nobody is alone there.
    [
      friend.id,
      sports.flatMap((sport) => Object.values(roles).map((role) => lasting(sport, role, -300, 300))),
    ],
  ])
  const own = all.get(userId) ?? []
  all.set(userId, own)
  return own
}

/** Whether the user has an active membership with this role in the sport or, without a role, with any. */
export function isActiveMember(world: World, userId: string, sportId: string, role?: Role): boolean {
  return membershipsOf(world, userId).some(
    (membership) =>
      membership.sportId === sportId &&
      (role === undefined || membership.role === role) &&
      membership.periodEnd > world.now(),
  )
}

/** Adds months to a membership. They begin at once or, if it is still active, at the end of its current period. */
export function extendMembership(
  world: World,
  userId: string,
  { sportId, role, months }: { sportId: string; role: Role; months: number },
): void {
  const own = membershipsOf(world, userId)
  const now = world.now()
  const known = own.find((membership) => membership.sportId === sportId && membership.role === role)
  const membership = known ?? { sportId, role, activatedAt: now, periodEnd: now }
  membership.periodEnd = Math.max(membership.periodEnd, now) + months * 30 * day
  if (!known) own.push(membership)
}

/** The sports to which users belong, as members or as coaches. */
export const memberships: Service = {
  path: '/workspace/api',
  start(http, frame) {
    const describe = ({ sportId, role, activatedAt, periodEnd }: Membership) => {
      const { name, group } = sports.find(({ id }) => id === sportId) ?? bodybuilding
      return {
        categoryId: sportId,
        categoryName: name.fa,
        categoryNameTranslations: name,
        latinName: name.en,
        groupId: group.id,
        groupName: group.name.fa,
        groupNameTranslations: group.name,
        rootCategoryId: allSports.id,
        rootCategoryName: allSports.name.fa,
        rootCategoryNameTranslations: allSports.name,
        memberRoleTitle: 'ورزشکار',
        memberRoleTitleTranslations: { fa: 'ورزشکار', en: 'Athlete' },
        mentorRoleTitle: 'مربی',
        mentorRoleTitleTranslations: { fa: 'مربی', en: 'Coach' },
        role,
        status: periodEnd > frame.now() ? 'Active' : 'Expired',
        activatedAtUtc: new Date(activatedAt).toISOString(),
        periodEndUtc: new Date(periodEnd).toISOString(),
        trialEndsAtUtc: null,
      }
    }

    http.get('/MyWorkspaces', frame.signedIn, (c) =>
      c.json({ data: membershipsOf(frame, c.var.session.userId).map(describe) }),
    )
  },
}
