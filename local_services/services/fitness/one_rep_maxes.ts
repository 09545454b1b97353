/*
 * Records one-rep maxima and serves them as a list of movements with their latest values and as a
 * history for one movement. A request first has its athlete settled by athleteFor, and the sport
 * then selects the measurements. Recording and listing also go through libraryFor, because
 * movement ids have a meaning just within one library. Measurements come from oneRepMaxesOf newest
 * first, and both the latest value and the paging of the history rely on that order.
 */
import { randomUUID } from 'node:crypto'
import { digits, FieldError, fields, moment, numberOf, oneOf, optional, uuid } from '../../frame/fields.ts'
import { found } from '../../frame/refusal.ts'
import { readBody, readQuery, type Service } from '../../frame/service.ts'
import { sports } from '../../people/sports.ts'
import { MovementLibrary } from './movement_library.ts'
import { type OneRepMax, oneRepMaxesIn, oneRepMaxesOf } from './one_rep_max.ts'
import { behindCursor, numberedPage, pageBehind } from './pages.ts'
import { athleteFor, relationshipsIn } from './relationship.ts'

const nobody = '00000000-0000-0000-0000-000000000000'

/** The one-rep maxima of athletes for each movement, which they or their coaches record. */
export const oneRepMaxes: Service = {
  path: '/fitness/api/v1',
  start(http, { state, signedIn, now }) {
    /** Returns the coach's library, which coach and athlete both know. Athletes without a coach have their own. */
    const libraryFor = (userId: string, athleteId: string, categoryId: string): MovementLibrary => {
      const sport = found(sports.find(({ id }) => id === categoryId))
      // A student can have ended relationships in the same sport, so just one without an end date
      // counts as current.
      const current = [...relationshipsIn(state).values()].find(
        (one) => one.studentId === athleteId && one.categoryId === categoryId && one.endedAt === null,
      )
      // If athlete A has coach M, a request by A leads to the library of M, and a request by M for
      // A does too. Movement ids recorded by one of them can therefore be found by the other.
      const ownerId = userId === athleteId ? (current?.mentorId ?? userId) : userId
      // The library belongs to the group of the sport and not to the sport itself, so sports of
      // one group share their movements.
      return new MovementLibrary(state, ownerId, sport.group.id)
    }

    http.post('/Workouts/one-rep-maxes', signedIn, (c) => {
      const { userId } = c.var.session
      const given = readBody(
        c,
        fields({
          valueKg: numberOf(0.001, 1000),
          movementId: uuid,
          measuredAtUtc: moment,
          categoryId: uuid,
          // This id in place of an athlete means the caller, and it is replaced before the uuid
          // check, so the record gets a real athlete.
          athleteId: (value, name) => (value === nobody ? userId : uuid(value, name)),
          source: oneOf('coach_reported', 'athlete_reported'),
        }),
      )
      const athleteId = athleteFor(state, userId, given)
      // The source follows from who is asking. The client has to send it as well, and a value that
      // disagrees is refused instead of being corrected silently.
      const source = athleteId === userId ? 'athlete_reported' : 'coach_reported'
      if (given.source !== source) throw new FieldError(`source must be ${source} here`)
      // The limit is 86,400,000 ms, or 24 hours, ahead of the service's clock. At noon on one day,
      // a measurement dated up to noon on the next is still accepted, so a client clock that runs
      // somewhat fast does no harm.
      if (Date.parse(given.measuredAtUtc) > now() + 86_400_000) {
        throw new FieldError('measuredAtUtc is in the future')
      }
      // The result is dropped: the call matters for the lookup of the movement in the right
      // library, and it has to come before the record is stored.
      libraryFor(userId, athleteId, given.categoryId).movement(given.movementId)
      const record: OneRepMax = { ...given, id: randomUUID() }
      oneRepMaxesIn(state).set(record.id, record)
      return c.json(record.id)
    })

    http.get('/Workouts/one-rep-maxes/movements', signedIn, (c) => {
      const { userId } = c.var.session
      const { page, movementCategoryId, ...asked } = readQuery(
        c,
        fields({
          categoryId: uuid,
          movementCategoryId: optional(uuid),
          athleteId: optional(uuid),
          page: digits,
          pageSize: oneOf('100'),
        }),
      )
      const athleteId = athleteFor(state, userId, asked)
      const { categories, movements } = libraryFor(userId, athleteId, asked.categoryId)
      const measured = oneRepMaxesOf(state, athleteId, asked.categoryId)
      // Without a chosen category the first one is shown. A library without categories leaves this
      // undefined, which is why the answer has a fallback for it.
      const shown = movementCategoryId ?? categories[0]?.id
      const inside = movements.filter((movement) => movement.movementCategoryId === shown)
      // Pages count from 1. With 250 movements in the category, page 2 holds numbers 101 to 200
      // and hasMore is true as 250 > 200; page 3 holds the last 50 and hasMore is false.
      return c.json({
        items: numberedPage(inside, page, 100).map(({ id, name }) => {
          // The first match is the latest measurement, because the list is sorted newest first.
          const latest = measured.find(({ movementId }) => movementId === id)
          return {
            movementId: id,
            movementName: name,
            latestValueKg: latest?.valueKg ?? null,
            latestMeasuredAtUtc: latest?.measuredAtUtc ?? null,
          }
        }),
        hasMore: inside.length > page * 100,
        categories: categories.map(({ id, name }) => ({
          id,
          name,
          movementCount: movements.filter((movement) => movement.movementCategoryId === id).length,
        })),
        movementCategoryId: shown ?? '',
      })
    })

    http.get('/Workouts/one-rep-maxes/movements/:movementId/history', signedIn, (c) => {
      const { cursor, ...asked } = readQuery(
        c,
        fields({ categoryId: uuid, athleteId: optional(uuid), ...behindCursor }),
      )
      const athleteId = athleteFor(state, c.var.session.userId, asked)
      const movementId = c.req.param('movementId')
      // The id stays in the entries because pageBehind builds its cursor from it. A movement
      // without measurements gives an empty page, not a refusal.
      const history = oneRepMaxesOf(state, athleteId, asked.categoryId)
        .filter((record) => record.movementId === movementId)
        .map(({ id, valueKg, measuredAtUtc, source }) => ({ id, valueKg, measuredAtUtc, source }))
      return c.json(pageBehind(history, cursor))
    })
  },
}
