/*
 * Lists the sessions of the signed-in user in pages and ends them, either a chosen one or the
 * current one. All lookups start from the user's own sessions, so nobody reaches those of others.
 */
import { digits, fields, optional, text } from '../frame/fields.ts'
import { Refusal } from '../frame/refusal.ts'
import { readBody, readQuery, type Service } from '../frame/service.ts'

export const deviceSessions: Service = {
  path: '/security/api/v1',
  start(http, { sessions, signedIn }) {
    http.get('/Sessions', signedIn, (c) => {
      const current = c.var.session
      const { limit, cursor } = readQuery(c, fields({ limit: digits, cursor: optional(text) }))
      const all = sessions.of(current.userId)
      // Starts after the session that the cursor names. If that one has ended since, the result is
      // -1 + 1 = 0 and the list starts over.
      const start = cursor === undefined ? 0 : all.findIndex((session) => session.id === cursor) + 1
      const page = all.slice(start, start + limit)
      return c.json({
        items: page.map(({ id, loginId, device, lastLoginAt }) => ({
          id,
          loginId,
          clientApp: device?.clientApp ?? '',
          platform: device?.platform ?? '',
          deviceName: device?.deviceName ?? '',
          osVersion: device?.osVersion ?? '',
          lastLoginAtUtc: new Date(lastLoginAt).toISOString(),
          isCurrent: id === current.id,
        })),
        nextCursor: start + limit < all.length ? page.at(-1)?.id : null,
      })
    })

    http.post('/Sessions/:sessionId/Revoke', signedIn, (c) => {
      const { loginId } = readBody(c, fields({ loginId: text }))
      // A session that has already ended, or belongs to somebody else, is not found. The answer is
      // then 204 as well, so a repeated request does no harm.
      const session = sessions.of(c.var.session.userId).find(({ id }) => id === c.req.param('sessionId'))
      // The device has signed in again since the client read the list. That new sign-in must not be ended.
      if (session && session.loginId !== loginId) throw new Refusal('errors.conflict', 409)
      if (session) sessions.end(session)
      return c.body(null, 204)
    })

    http.post('/User/Logout', signedIn, (c) => {
      sessions.end(c.var.session)
      return c.body(null, 204)
    })
  },
}
