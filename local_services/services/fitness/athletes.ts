import { fields, oneOf, optional, text, uuid } from '../../frame/fields.ts'
import { type Frame, readQuery, type Service } from '../../frame/service.ts'
import { fullNameOf, publicFullNameOf } from '../profile_information.ts'
import { publicProfileOf } from '../profiles.ts'
import { roles } from '../workspace/memberships.ts'
import { enterSport } from './access.ts'
import { behindCursor, pageBehind } from './pages.ts'
import { relationshipsOf } from './sports_profile.ts'

/** Returns the athletes whom a user coaches in a sport, newest first. */
function athletesOf(frame: Frame, userId: string, categoryId: string) {
  enterSport(frame, userId, categoryId, roles.mentor)
  return relationshipsOf(frame.state, { userId, categoryId, role: 'mentor' })
    .filter(({ endedAt }) => endedAt === null)
    .toSorted((one, other) => other.startedAt - one.startedAt)
    .map(({ id, studentId, startedAt }) => ({
      id,
      athleteId: studentId,
      startedAtUtc: new Date(startedAt).toISOString(),
      fullName: publicFullNameOf(frame.state, studentId),
      nickname: publicProfileOf(frame, studentId)?.name ?? null,
      securityFullName: fullNameOf(frame.state, studentId),
    }))
}

/** A coach's athletes, page by page. */
export const athletes: Service = {
  path: '/fitness/api/v1',
  start(http, frame) {
    http.get('/sports/athletes/page', frame.signedIn, (c) => {
      const { categoryId, cursor } = readQuery(c, fields({ categoryId: uuid, ...behindCursor }))
      const { items, ...rest } = pageBehind(athletesOf(frame, c.var.session.userId, categoryId), cursor)
      return c.json({
        items: items.map(({ id, ...athlete }) => ({ relationshipId: id, categoryId, ...athlete })),
        ...rest,
      })
    })
  },
}

/** Finds a coach's athletes by their names. */
export const athleteSearch: Service = {
  path: '/search/api',
  start(http, frame) {
    http.get('/Search/coach-athletes', frame.signedIn, (c) => {
      const { categoryId, searchAfter, q } = readQuery(
        c,
        fields({ categoryId: uuid, limit: oneOf('20'), searchAfter: optional(text), q: optional(text) }),
      )
      const named = athletesOf(frame, c.var.session.userId, categoryId).filter(({ fullName, nickname }) =>
        `${fullName} ${nickname}`.toLowerCase().includes((q ?? '').toLowerCase()),
      )
      const { items, nextCursor } = pageBehind(named, searchAfter)
      return c.json({
        items: items.map(({ id, athleteId, startedAtUtc, ...names }) => ({
          userId: athleteId,
          ...names,
          relationshipId: id,
          relationshipStartedAtUtc: startedAtUtc,
          relationshipCategoryId: categoryId,
        })),
        page: 1,
        limit: 20,
        total: named.length,
        nextSearchAfter: nextCursor,
        randomSeed: null,
      })
    })
  },
}
