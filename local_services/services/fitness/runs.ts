/*
 * Lists the runs of an assignment, previews the next run of a session with its warnings, and
 * stores the reports that devices send. Each route finds its assignment through seenBy and, where
 * a session is named, looks for it within that assignment. Ordinals and planned dates are not
 * counted separately but derived from the stored runs, so a report must be turned into a run
 * before it is stored. Devices choose the id of a report, which makes sending it again harmless.
 */
import { FieldError, fields, moment, nullable, textOf, uuid, wholeOf } from '../../frame/fields.ts'
import { found, Refusal } from '../../frame/refusal.ts'
import { readBody, readQuery, type Service } from '../../frame/service.ts'
import {
  type Assignment,
  assignmentFor,
  endDateOf,
  mayReport,
  mayTrain,
  personalReasonOf,
} from './assignment.ts'
import { dayAt, daysBetween, weekdayOf } from './calendar.ts'
import { behindCursor, pageBehind } from './pages.ts'
import { type Session, stagesOf } from './program_tree.ts'
import { nextRun, progressOf, runOf } from './progress.ts'
import { runsIn, runsOf } from './run.ts'

/**
 * Checks each field by itself. The route that takes reports compares them with each other and with
 * the session.
 */
const readReport = fields({
  completedStages: wholeOf(0),
  totalStages: wholeOf(1),
  startedAtUtc: moment,
  completedAtUtc: moment,
  notes: nullable(textOf(1, 1000)),
})

/** The trainings of sessions, called runs. Devices report each run when it is over. */
export const runs: Service = {
  path: '/fitness/api/v1',
  start(http, frame) {
    const { state, signedIn, now } = frame
    const all = runsIn(state)

    const seenBy = (userId: string, id: string | undefined) => assignmentFor(state, userId, id)

    const sessionOf = ({ sessions }: Assignment, id: string | undefined): Session =>
      found(sessions.find((session) => session.id === id))

    // Pairs each warning code with its condition and returns the codes whose condition holds.
    // Warnings are advice: the preview returns them and does not refuse the run.
    const warningsFor = (assignment: Assignment, session: Session): string[] => {
      const today = dayAt(now())
      const progress = progressOf(state, assignment)
      // Runs are sorted newest first, so this is the latest run of the whole assignment, whichever
      // session it belongs to.
      const last = progress.runs[0]
      const { intervalDays, startDate } = assignment
      const reason = personalReasonOf(frame, assignment)
      const isExtra = nextRun(progress, session.id).isExtra
      // Without an end date, today is compared with itself and the result is false. The last day
      // itself is not late either.
      const isLate = (endDateOf(assignment) ?? today) < today
      // With an interval of 2 days, a run yesterday gives 1 < 2 and a warning; one two days ago
      // does not.
      const isSoon =
        intervalDays !== null &&
        last &&
        daysBetween(dayAt(Date.parse(last.completedAtUtc)), today) < intervalDays
      // An extra run fulfils no planned training and so cannot be out of order. Without a reason
      // the last key reads 'personal_null', but its value is false and the filter drops it.
      const warnings = {
        after_end: isLate,
        before_start: startDate > today,
        different_day: session.dayOfWeek !== null && session.dayOfWeek !== weekdayOf(today),
        different_order: !isExtra && progress.open[0] && progress.open[0].sessionId !== session.id,
        extra: isExtra,
        short_interval: isSoon,
        // Athletes who have assigned the program to themselves know that they have no coach.
        [`personal_${reason}`]: reason !== null && reason !== 'self_assigned',
      }
      return Object.keys(warnings).filter((code) => warnings[code])
    }

    http.get('/Workouts/assignments/:assignmentId/sessions/page', signedIn, (c) => {
      const { cursor } = readQuery(c, fields(behindCursor))
      const assignment = seenBy(c.var.session.userId, c.req.param('assignmentId'))
      return c.json(pageBehind(runsOf(state, assignment.id), cursor))
    })

    http.get('/Workouts/assignments/:assignmentId/sessions/:sessionId/start-preview', signedIn, (c) => {
      const { userId } = c.var.session
      const assignment = seenBy(userId, c.req.param('assignmentId'))
      const session = sessionOf(assignment, c.req.param('sessionId'))
      if (!mayTrain(frame, assignment, userId)) throw new Refusal('errors.forbidden', 403)
      // Stores nothing, so repeated previews give the same ordinal until a report arrives.
      const { executionOrdinal, scheduledDate, isExtra } = nextRun(progressOf(state, assignment), session.id)
      return c.json({
        assignmentId: assignment.id,
        sessionId: session.id,
        warnings: warningsFor(assignment, session),
        ordinal: executionOrdinal,
        suggestedDate: scheduledDate,
        isExtra,
      })
    })

    http.put('/Workouts/assignments/:assignmentId/sessions/:sessionId/reports/:reportId', signedIn, (c) => {
      const { userId } = c.var.session
      const report = readBody(c, readReport)
      const id = uuid(c.req.param('reportId'), 'reportId')
      const assignment = seenBy(userId, c.req.param('assignmentId'))
      const session = sessionOf(assignment, c.req.param('sessionId'))
      // Comes before the check of mayReport, so that a device which missed the first answer gets
      // the stored run even if reporting is no longer allowed.
      const known = all.get(id)
      if (known) {
        // Compares what was sent, not what was derived from it. The values are strings, numbers or
        // null, so strict equality is enough.
        const isSame =
          known.assignedWorkoutSessionId === session.id &&
          known.recordedByUserId === userId &&
          Object.entries(report).every(([key, value]) => Reflect.get(known, key) === value)
        if (!isSame) throw new Refusal('workout.session.operation_reused', 409)
        return c.json(known)
      }
      if (!mayReport(frame, assignment, userId)) throw new Refusal('errors.forbidden', 403)
      const stages = stagesOf(session)
      // For a session with 12 stages the report must say 12 in total and 0 to 12 completed; runOf
      // marks it 'Completed' at exactly 12.
      if (report.totalStages !== stages) throw new FieldError(`the session has ${stages} stages`)
      if (report.completedStages > stages) throw new FieldError('more stages are completed than there are')
      if (Date.parse(report.completedAtUtc) < Date.parse(report.startedAtUtc)) {
        throw new FieldError('the run ends before it starts')
      }
      // Clocks differ a little, but a run that ends more than a day from now comes from a clock that is wrong.
      if (Date.parse(report.completedAtUtc) > now() + 86_400_000) {
        throw new FieldError('the run ends in the future')
      }
      // Must run before the set below, because nextRun counts the stored runs: a first run gets
      // ordinal 1, but would get 2 if it were already in the table.
      const run = runOf(state, assignment, session.id, { ...report, id, recordedByUserId: userId })
      all.set(id, run)
      return c.json(run)
    })

    http.get('/Workouts/sessions/:runId', signedIn, (c) => {
      const run = found(all.get(c.req.param('runId')))
      // The run was found by its id alone, so access depends on its assignment. The result is
      // dropped; the call matters for its refusal.
      seenBy(c.var.session.userId, run.assignmentId)
      return c.json(run)
    })
  },
}
