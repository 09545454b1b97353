/*
 * Takes error reports from clients, one at a time or in batches, and prints a line for each.
 * Neither route asks for a session, so errors from before the sign-in can be reported too, with
 * null as `accountId`. Nothing is stored, and details such as the stack trace are read but not
 * printed.
 */
import { fields, list, matching, nullable, object, oneOf, text, truth, whole } from '../frame/fields.ts'
import { readBody, type Service } from '../frame/service.ts'

const report = fields({
  fingerprint: text,
  level: oneOf('info', 'warning', 'error'),
  message: text,
  exceptionType: text,
  stackTrace: text,
  origin: text,
  isFatal: truth,
  appVersionName: text,
  appVersionCode: whole,
  packageName: text,
  flavor: text,
  platform: text,
  osVersion: text,
  deviceModel: text,
  manufacturer: text,
  locale: text,
  isPhysicalDevice: truth,
  accountId: nullable(text),
  route: text,
  occurredAt: matching(/^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d\.\d{3,6}Z$/),
  occurrenceCount: whole,
  context: object,
  breadcrumbs: list(fields({ category: text, message: text, timestamp: text, data: object })),
})

/** Prints the errors that clients report. */
export const clientErrors: Service = {
  path: '/platform/api/v1',
  start(http, { print }) {
    // A report may stand for several occurrences, as in `Client error in ui: StateError: Bad state
    // (3×)`.
    const show = ({ level, origin, exceptionType, message, occurrenceCount }: ReturnType<typeof report>) =>
      print(`Client ${level} in ${origin}: ${exceptionType}: ${message} (${occurrenceCount}×)`)

    http.post('/ClientErrors', (c) => {
      show(readBody(c, report))
      return c.body(null, 204)
    })

    http.post('/ClientErrors/batch', (c) => {
      // The whole batch is read before its first line is printed.
      const { items } = readBody(c, fields({ items: list(report, 30) }))
      items.forEach(show)
      return c.body(null, 204)
    })
  },
}
