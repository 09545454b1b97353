/*
 * Serves the routes that list, add, chart and delete body measurements and manage the files
 * attached to them. A handler first lets `athleteFor` settle whose records are meant and then
 * works on that athlete's records in one sport. Routes for a single measurement do both steps
 * through `recordFor`. Attachments live in an array inside the record, and a short-lived
 * `Attachments` object changes that array directly.
 */
import { randomUUID } from 'node:crypto'
import { day, digits, FieldError, fields, numberOf, oneOf, optional, text, uuid } from '../../frame/fields.ts'
import { Refusal } from '../../frame/refusal.ts'
import { readBody, readQuery, type Service } from '../../frame/service.ts'
import { Attachments, attachmentFields } from './attachments.ts'
import {
  type BodyMeasurement,
  bodyMeasurementsIn,
  bodyMeasurementsOf,
  lengths,
  measures,
} from './body_measurement.ts'
import { addDays, dayAt, daysBetween } from './calendar.ts'
import { pageBehind } from './pages.ts'
import { athleteFor } from './relationship.ts'

const length = optional(numberOf(0, 300))
/**
 * The `satisfies` clause ties these rules to `measures`: a measure without a rule, or a rule
 * without a measure, does not compile.
 */
const given = {
  weightKg: optional(numberOf(0, 500)),
  heightCm: length,
  neckCm: length,
  shoulderCm: length,
  chestCm: length,
  waistCm: length,
  hipCm: length,
  thighCm: length,
  calfCm: length,
  upperArmCm: length,
  forearmCm: length,
  bodyFatPercentage: optional(numberOf(0, 100)),
} satisfies Record<(typeof measures)[number], unknown>

const ofAthlete = fields({ categoryId: uuid, athleteId: optional(uuid) })

/**
 * The most points a progress answer holds. A period of 60 days keeps steps of one day. With 61
 * days, 61 / 60 is rounded up, so a step covers two days and at most 31 points remain.
 */
const mostPoints = 60

const toTenth = (value: number) => Math.round(value * 10) / 10

function bmiOf({ weightKg, heightCm }: BodyMeasurement): number | null {
  // Height is turned into metres first: 80 kg and 180 cm give 80 / 1.8² = 24.69, shown as 24.7. A
  // missing or zero value gives null, which also avoids a division by zero.
  return weightKg && heightCm ? toTenth(weightKg / (heightCm / 100) ** 2) : null
}

/** The body measurements of athletes, at most one record a day, with pictures and videos. */
export const bodyMeasurements: Service = {
  path: '/fitness/api/v1',
  start(http, frame) {
    const { state, signedIn, now } = frame
    const all = bodyMeasurementsIn(state)
    const path = '/Workouts/body-measurements'

    http.get(path, signedIn, (c) => {
      const { pageSize, measurementId, cursor, ...asked } = readQuery(
        c,
        fields({
          categoryId: uuid,
          pageSize: digits,
          measurementId: optional(uuid),
          athleteId: optional(uuid),
          cursor: optional(text),
        }),
      )
      const athleteId = athleteFor(state, c.var.session.userId, asked)
      // Measures that were not taken become null, so all rows have the same keys. An unknown
      // `measurementId` leads to an empty list, not to an error.
      const shown = bodyMeasurementsOf(state, athleteId, asked.categoryId)
        .filter(({ id }) => measurementId === undefined || id === measurementId)
        .map((record) => ({
          id: record.id,
          date: record.date,
          attachmentCount: record.attachments.length,
          ...Object.fromEntries(measures.map((name) => [name, record[name] ?? null])),
          bmi: bmiOf(record),
        }))
      return c.json(pageBehind(shown, cursor, Math.min(pageSize, 100)))
    })

    http.post(path, signedIn, (c) => {
      const {
        athleteId: asked,
        categoryId,
        date,
        ...values
      } = readBody(c, fields({ categoryId: uuid, athleteId: optional(uuid), date: day, ...given }))
      const athleteId = athleteFor(state, c.var.session.userId, { athleteId: asked, categoryId })
      // After the ids and the date are taken out, `values` holds nothing but measures. A zero
      // counts as measured; only a missing value does not.
      if (Object.values(values).every((value) => value === undefined))
        throw new FieldError('nothing is measured')
      // One day of tolerance leaves room for users whose time zone is ahead of this computer. On
      // 2026-03-21 the date 2026-03-22 passes and 2026-03-23 does not. Comparing texts works
      // because the days start with the year and are padded.
      if (date > addDays(dayAt(now()), 1)) throw new FieldError('date is in the future')
      // The check covers one sport, so the same athlete can have a record for the same day in
      // another sport.
      if (bodyMeasurementsOf(state, athleteId, categoryId).some((record) => record.date === date)) {
        throw new Refusal('BODY_MEASUREMENT_DATE_EXISTS', 409)
      }
      const record = { ...values, id: randomUUID(), athleteId, categoryId, date, attachments: [] }
      all.set(record.id, record)
      return c.json(record.id)
    })

    http.get(`${path}/progress`, signedIn, (c) => {
      const { metric, from, to, ...asked } = readQuery(
        c,
        fields({
          categoryId: uuid,
          metric: oneOf('weightKg', ...lengths, 'bodyFatPercentage', 'bmi'),
          from: day,
          to: day,
          athleteId: optional(uuid),
        }),
      )
      const athleteId = athleteFor(state, c.var.session.userId, asked)
      // A long period is divided into steps of several days. Each step shows its last measurement.
      const bucketDays = Math.max(1, Math.ceil((daysBetween(from, to) + 1) / mostPoints))
      // A map keeps the place of a key when its value is replaced. Together with the ascending
      // loop below, this leaves the points in order of time without sorting.
      const buckets = new Map<number, { date: string; value: number }>()
      // The list comes newest first and is reversed, so that a later measurement overwrites an
      // earlier one in the same step.
      for (const record of bodyMeasurementsOf(state, athleteId, asked.categoryId).toReversed()) {
        const value = metric === 'bmi' ? bmiOf(record) : record[metric]
        // The loose comparison catches both undefined, for a measure not taken, and null, for a
        // BMI that cannot be computed.
        if (value == null || record.date < from || record.date > to) continue
        // Steps are counted from `from`, not from the first record. With steps of two days, a
        // record three days after `from` falls into step 1.
        const bucket = Math.floor(daysBetween(from, record.date) / bucketDays)
        buckets.set(bucket, { date: `${record.date}T00:00:00.000Z`, value: toTenth(value) })
      }
      const points = [...buckets.values()]
      const [first = null, last = null] = [points[0], points.at(-1)]
      // A change needs two points: from 80 to 78.5 it is -1.5, and the percentage is -1.875,
      // rounded to -1.9. A first value of zero gives no percentage, because it would be the
      // divisor.
      const change = first && last && points.length > 1 ? toTenth(last.value - first.value) : null
      const percentChange = change !== null && first?.value ? toTenth((100 * change) / first.value) : null
      return c.json({ points, first, last, bucketDays, change, percentChange })
    })

    /** Returns the measurement if the user may see the athlete's records in this category. */
    const recordFor = (
      userId: string,
      id: string | undefined,
      asked: { athleteId?: string; categoryId: string },
    ): BodyMeasurement => {
      const athleteId = athleteFor(state, userId, asked)
      // The search stays within the athlete's records in this sport. An id from elsewhere is
      // refused in the same way as one that does not exist.
      const record = bodyMeasurementsOf(state, athleteId, asked.categoryId).find((one) => one.id === id)
      if (!record) throw new Refusal('workout.measurements.media.record_missing', 409)
      return record
    }

    // The new object works on the record's own array, so adding and deleting change the record
    // without a further write.
    const filesOf = ({ attachments }: BodyMeasurement) => new Attachments(frame, attachments)

    http.delete(`${path}/:measurementId`, signedIn, (c) => {
      const record = recordFor(c.var.session.userId, c.req.param('measurementId'), readQuery(c, ofAthlete))
      // Runs over a copy, because `delete` removes entries from the array itself and the loop
      // would skip some of them. This comes before the record is removed, since its attachments
      // name the files to delete.
      for (const { id } of [...record.attachments]) filesOf(record).delete(id)
      all.delete(record.id)
      return c.body(null, 204)
    })

    http.get(`${path}/:measurementId/attachments`, signedIn, (c) => {
      const { cursor, ...asked } = readQuery(
        c,
        fields({ categoryId: uuid, athleteId: uuid, cursor: optional(text) }),
      )
      const { attachments } = recordFor(c.var.session.userId, c.req.param('measurementId'), asked)
      // The total counts all attachments of the record, not just those on this page.
      return c.json({ ...pageBehind(attachments, cursor), totalCount: attachments.length })
    })

    http.post(`${path}/:measurementId/attachments`, signedIn, (c) => {
      const { userId } = c.var.session
      const { categoryId, athleteId, ...file } = readBody(
        c,
        fields({ ...attachmentFields, categoryId: uuid, athleteId: uuid }),
      )
      const record = recordFor(userId, c.req.param('measurementId'), { categoryId, athleteId })
      // The files must belong to the signed-in user, who may be someone other than the athlete. No
      // primary flag is passed, so the first attachment becomes the primary one.
      return c.json(filesOf(record).add(userId, file))
    })

    http.delete(`${path}/:measurementId/attachments/:attachmentId`, signedIn, (c) => {
      const record = recordFor(c.var.session.userId, c.req.param('measurementId'), readQuery(c, ofAthlete))
      filesOf(record).delete(c.req.param('attachmentId'))
      return c.body(null, 204)
    })

    http.get(`${path}/:measurementId/attachments/:attachmentId/access`, signedIn, (c) => {
      const { userId } = c.var.session
      const record = recordFor(userId, c.req.param('measurementId'), readQuery(c, ofAthlete))
      // The attachment is looked up within this measurement, so an id from another one is answered
      // with 404.
      return c.json(filesOf(record).token(userId, c.req.param('attachmentId')))
    })

    http.delete(`${path}/:measurementId/uploads/:fileId`, signedIn, (c) => {
      const { userId } = c.var.session
      const record = recordFor(userId, c.req.param('measurementId'), readQuery(c, ofAthlete))
      filesOf(record).discard(userId, c.req.param('fileId'))
      return c.body(null, 204)
    })
  },
}
