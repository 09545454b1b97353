/*
 * Serves the part of a sports profile that users fill in themselves, with its privacy settings and
 * the ratings that others give. The first service writes and reads under a key of user, category
 * and role, so one person can have separate data as member and as mentor in the same sport. The
 * second service reads the same state for a viewer, whose id helps to decide what comes back or
 * whether the request is refused. Path roles pass through the same reader as body roles before
 * they become part of a key.
 */
import { fields, list, matching, nullable, oneOf, textOf, truth, uuid, wholeOf } from '../../frame/fields.ts'
import { Refusal } from '../../frame/refusal.ts'
import { readBody, readQuery, type Service } from '../../frame/service.ts'
import { publicFullNameOf } from '../profile_information.ts'
import { roles } from '../workspace/memberships.ts'
import { checkMembership, enterSport } from './access.ts'
import { behindCursor, pageBehind } from './pages.ts'
import { currentRequests } from './relationship_requests.ts'
import {
  detailsIn,
  mayViewDetails,
  nameOf,
  type privacyItems,
  privacyOf,
  type RoleKey,
  ratingsIn,
  relationshipsOf,
  setPrivacy,
  sportsProfileOf,
} from './sports_profile.ts'

/**
 * Used in two ways: as a field of a request body, and called directly on a path parameter, with
 * the name of that parameter as second argument.
 */
const readRole = oneOf('member', 'mentor')

const upsert = fields({
  categoryId: uuid,
  role: readRole,
  // A calendar day as the user has chosen it, which must not shift with the time zone.
  experienceStartedAtUtc: matching(/^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d(\.\d+)?Z?$/),
  headline: nullable(textOf(1, 1000)),
  honors: list(
    fields({ title: textOf(1, 200), description: textOf(0, 1000), year: nullable(wholeOf(1900, 2200)) }),
    50,
  ),
})

/**
 * The satisfies clause ties this list to privacyItems: an item there without a field here, or the
 * reverse, fails to compile. Clients send the whole set, not just the setting that they change.
 */
const privacyFields = fields({
  headlineRestricted: truth,
  experienceRestricted: truth,
  honorsRestricted: truth,
  membershipDateRestricted: truth,
  ratingRestricted: truth,
  relationshipStatisticsRestricted: truth,
  relationshipDetailsRestricted: truth,
} satisfies Record<(typeof privacyItems)[number], typeof truth>)

/** The profiles of coaches and athletes in a sport, with their privacy settings and ratings. */
export const sportsProfiles: Service = {
  path: '/fitness/api/v1',
  start(http, frame) {
    const { state, signedIn } = frame

    http.put('/sports/profiles', signedIn, (c) => {
      const { categoryId, role, ...details } = readBody(c, upsert)
      const { userId } = c.var.session
      // The result is not used, so a refusal has to come as an exception. Standing before the
      // write, it then leaves the stored profile as it was.
      checkMembership(frame, userId, categoryId, roles[role])
      // Category and role go into the key and the rest is stored as one value, so a second PUT
      // replaces headline, start and honors together instead of merging them.
      detailsIn(state).set(nameOf({ userId, categoryId, role }), details)
      return c.body(null, 204)
    })

    http.get('/sports/profiles/me/:categoryId', signedIn, (c) => {
      const { userId } = c.var.session
      const categoryId = c.req.param('categoryId')
      enterSport(frame, userId, categoryId)
      const hasProfile = (['member', 'mentor'] as const).some((role) =>
        detailsIn(state).has(nameOf({ userId, categoryId, role })),
      )
      // Details in one role are enough; with none in either role the answer is 404, even for a
      // user who could enter the sport.
      if (!hasProfile) throw new Refusal('errors.not_found', 404)
      // The first id is the viewer and the second the owner, here the same person.
      return c.json(sportsProfileOf(frame, userId, userId, categoryId))
    })

    http.get('/sports/profiles/me/:categoryId/:role/privacy', signedIn, (c) => {
      const { categoryId, role } = c.req.param()
      const { userId } = c.var.session
      enterSport(frame, userId, categoryId)
      return c.json(privacyOf(state, { userId, categoryId, role: readRole(role, 'role') }))
    })

    http.put('/sports/profiles/me/:categoryId/:role/privacy', signedIn, (c) => {
      const { categoryId, role } = c.req.param()
      const { userId } = c.var.session
      const key: RoleKey = { userId, categoryId, role: readRole(role, 'role') }
      const privacy = readBody(c, privacyFields)
      checkMembership(frame, userId, categoryId, roles[key.role])
      setPrivacy(state, key, privacy)
      return c.json(privacy)
    })

    /** Returns the rater's score, and whether the rater may give one: only people who have worked with the user may. */
    const ratingBy = (raterId: string, key: RoleKey) => ({
      eligible: relationshipsOf(state, key).some(
        ({ mentorId, studentId }) => raterId !== key.userId && [mentorId, studentId].includes(raterId),
      ),
      score: ratingsIn(state).get(`${raterId}/${nameOf(key)}`)?.score ?? null,
    })

    http.get('/sports/profiles/:userId/:categoryId/:role/my-rating', signedIn, (c) => {
      const { userId, categoryId, role } = c.req.param()
      return c.json(ratingBy(c.var.session.userId, { userId, categoryId, role: readRole(role, 'role') }))
    })

    http.put('/sports/profiles/:userId/:categoryId/:role/my-rating', signedIn, (c) => {
      const { userId, categoryId, role } = c.req.param()
      const raterId = c.var.session.userId
      const key: RoleKey = { userId, categoryId, role: readRole(role, 'role') }
      const { score } = readBody(c, fields({ score: wholeOf(1, 5) }))
      // Ended relationships count too, because ratingBy does not look at endedAt. Users cannot
      // rate themselves, as the rater must differ from the owner of the key.
      if (!ratingBy(raterId, key).eligible) throw new Refusal('errors.forbidden', 403)
      // Rater and rated role form the key together, so a later score replaces the earlier one: a 3
      // after a 5 leaves just the 3.
      ratingsIn(state).set(`${raterId}/${nameOf(key)}`, { raterId, key: nameOf(key), score })
      return c.json(ratingBy(raterId, key))
    })
  },
}

/** The profiles of coaches and athletes as others see them, combined with information from other services. */
export const sportsWorkspaces: Service = {
  path: '/sports-aggregate/api/v1',
  start(http, frame) {
    const { state, signedIn, now } = frame

    http.get('/sports-workspaces/:userId/:categoryId', signedIn, (c) => {
      const { userId, categoryId } = c.req.param()
      // Called for its effect on the state, not for a result, so it has to come before the profile
      // is built from that state.
      currentRequests(frame)
      const profile = sportsProfileOf(frame, c.var.session.userId, userId, categoryId)
      if (!profile) throw new Refusal('errors.not_found', 404)
      return c.json(profile)
    })

    http.get('/sports-workspaces/:userId/:categoryId/:role/relationships', signedIn, (c) => {
      const { userId, categoryId, role } = c.req.param()
      const { kind, cursor } = readQuery(
        c,
        fields({ kind: oneOf('active', 'former', 'combined'), ...behindCursor }),
      )
      const key: RoleKey = { userId, categoryId, role: readRole(role, 'role') }
      if (!mayViewDetails(state, key, c.var.session.userId)) throw new Refusal('errors.forbidden', 403)
      const isMentor = key.role === 'mentor'
      // For 'active', a relationship without an end gives true === true and stays; for 'former' it
      // gives true === false and drops out. The order is reversed before paging, so the cursor
      // applies to the reversed list.
      const shown = relationshipsOf(state, key)
        .filter(({ endedAt }) => kind === 'combined' || (endedAt === null) === (kind === 'active'))
        .toReversed()
        .map(({ id, mentorId, studentId, startedAt, endedAt }) => {
          const otherId = isMentor ? studentId : mentorId
          // A relationship that has not ended is measured up to now. Parts of a second are cut
          // off: 90,500 ms become 90.
          return {
            id,
            userId: otherId,
            categoryId,
            role: isMentor ? 'member' : 'mentor',
            active: endedAt === null,
            durationSeconds: Math.floor(((endedAt ?? now()) - startedAt) / 1000),
            fullName: publicFullNameOf(state, otherId),
          }
        })
      return c.json({ ...pageBehind(shown, cursor), identitiesUnavailable: false })
    })
  },
}
