/*
 * Computes the figures and lists of both dashboards anew for each request; no totals are stored. A
 * handler first calls `trainedBy` or `coachedBy`, which enters the sport in the matching role and
 * collects the user's assignments with their status. That collection then goes to `sessionsOn` for
 * the trainings of a day or to `endingSoon` for assignments about to end. The day comes from the
 * client as `referenceDate`, while the clock decides whether a training without a run was missed.
 */
import { day, fields, oneOf, optional, text, uuid } from '../../frame/fields.ts'
import { readQuery, type Service } from '../../frame/service.ts'
import { sports } from '../../people/sports.ts'
import { roles } from '../workspace/memberships.ts'
import { enterSport } from './access.ts'
import { type Assignment, assignmentsIn, endDateOf, isSelfAssigned, statusOf } from './assignment.ts'
import { addDays, dayAt } from './calendar.ts'
import { orderOf } from './orders.ts'
import { behindCursor, pageBehind } from './pages.ts'
import { programsIn } from './program.ts'
import { progressOf } from './progress.ts'
import { relationshipsIn } from './relationship.ts'

/** How a planned session went. Clients get the position in this list as `statusRank`. */
const outcomes = ['NotStarted', 'InProgress', 'Skipped', 'Incomplete', 'Completed'] as const

type Outcome = (typeof outcomes)[number]

/**
 * Both ends count: for 2026-03-21, assignments that end from 2026-03-21 to 2026-03-28 are
 * included.
 */
const daysBeforeEnd = 7

/** The dashboards of coaches and athletes: some totals, and what is due. */
export const dashboards: Service = {
  path: '/fitness/api/v1',
  start(http, frame) {
    const { state, signedIn, now } = frame

    // The status is computed once here and kept beside the assignment, so that the later filters
    // and counts of a request agree.
    const assignmentsFor = (categoryId: string, isWanted: (one: Assignment) => boolean) =>
      [...assignmentsIn(state).values()]
        .filter((one) => one.categoryId === categoryId && isWanted(one))
        .map((assignment) => ({ assignment, status: statusOf(frame, assignment) }))

    type Known = ReturnType<typeof assignmentsFor>

    /**
     * Returns the sessions that are planned for a day. A run on that day counts, even if it makes up for an earlier
     * date.
     */
    const sessionsOn = (date: string, known: Known) => {
      // Depends on the real day, not on the one asked for. A training of yesterday without a run
      // was skipped, while one of today or later has not started yet.
      const missed: Outcome = date < dayAt(now()) ? 'Skipped' : 'NotStarted'
      return known
        .filter(({ status }) => ['Active', 'Scheduled', 'Completed'].includes(status))
        .flatMap(({ assignment, status }) => {
          const { runs, targets } = progressOf(state, assignment)
          // An assignment without planned dates, such as one of a flexible program, adds nothing
          // to the day.
          return (targets ?? [])
            .filter((target) => target.date === date)
            .map(({ sessionId, ordinal }) => {
              // A run on the very day comes before the run for this ordinal. Say a session is
              // planned for 1 and 8 March, and the first training is made up on 8 March. Its run
              // then answers for 8 March by its date and for 1 March by its ordinal 1.
              const own = runs.filter((run) => run.assignedWorkoutSessionId === sessionId)
              const run =
                own.find(({ completedAtUtc }) => dayAt(Date.parse(completedAtUtc)) === date) ??
                own.find(({ targetOrdinal }) => targetOrdinal === ordinal)
              // The id has no date in it, so the same session of an assignment has the same id on
              // another day.
              return {
                id: `${assignment.id}.${sessionId}`,
                assignmentId: assignment.id,
                athleteId: assignment.athleteId,
                programName: assignment.name,
                sessionId,
                sessionName: assignment.sessions.find(({ id }) => id === sessionId)?.name ?? '',
                date,
                outcome: run?.status ?? missed,
                assignmentStatus: status,
              }
            })
        })
    }

    // Skipped and incomplete sessions are not over. They stay out of the completed counts and can
    // still be shown as the session of the day.
    const isOver = ({ outcome }: { outcome: string }) => outcome === 'Completed'

    // Turns the outcome into its position, so 'Skipped' becomes 2 and 'Completed' 4. The athlete
    // is left out, because these rows go to the athlete's own dashboard.
    const dailySession = ({ athleteId, outcome, ...session }: ReturnType<typeof sessionsOn>[number]) => ({
      ...session,
      statusRank: outcomes.indexOf(outcome),
    })

    const trainedBy = (userId: string, categoryId: string) => {
      enterSport(frame, userId, categoryId, roles.member)
      return assignmentsFor(categoryId, ({ athleteId }) => athleteId === userId)
    }

    const coachedBy = (userId: string, categoryId: string) => {
      enterSport(frame, userId, categoryId, roles.mentor)
      // Programs that coaches assigned to themselves are left out here; they appear on the member
      // dashboard instead.
      return assignmentsFor(categoryId, (one) => one.coachId === userId && !isSelfAssigned(one))
    }

    const endingSoon = (referenceDate: string, known: Known) =>
      known.filter(({ assignment, status }) => {
        const end = endDateOf(assignment)
        // An assignment without a fixed end is never due. The days are compared as texts, which
        // gives the order of the calendar.
        const isSoon = end !== null && end >= referenceDate && end <= addDays(referenceDate, daysBeforeEnd)
        return status === 'Active' && isSoon
      })

    http.get('/Workouts/member-dashboard/summary', signedIn, (c) => {
      // The two `include` fields accept a single value each and do not influence the answer, so
      // they are not read here.
      const { categoryId, referenceDate } = readQuery(
        c,
        fields({
          categoryId: uuid,
          referenceDate: day,
          includeNextSession: oneOf('false'),
          includeTodaySession: oneOf('true'),
        }),
      )
      const known = trainedBy(c.var.session.userId, categoryId)
      // These runs come from all assignments, whatever their status, whereas the sessions of the
      // day come from active, scheduled and completed ones.
      const runs = known.flatMap(({ assignment }) => progressOf(state, assignment).runs)
      const today = sessionsOn(referenceDate, known)
      // Prefers the first session that is not completed. If all are completed, the first one is
      // shown; without any session the answer holds null.
      const shown = today.find((session) => !isOver(session)) ?? today[0]
      return c.json({
        activeAssignmentCount: known.filter(({ status }) => status === 'Active').length,
        completedSessionCount: runs.filter(({ status }) => status === 'Completed').length,
        executionCount: runs.length,
        todaySessionCount: today.length,
        todayCompletedCount: today.filter(isOver).length,
        pendingOrderCount: known.filter(({ status }) => status === 'PendingPayment').length,
        todaySession: shown ? dailySession(shown) : null,
      })
    })

    http.get('/Workouts/member-dashboard/sessions', signedIn, (c) => {
      const { categoryId, referenceDate, cursor } = readQuery(
        c,
        fields({ categoryId: uuid, referenceDate: day, cursor: optional(text) }),
      )
      const today = sessionsOn(referenceDate, trainedBy(c.var.session.userId, categoryId))
      return c.json(pageBehind(today.map(dailySession), cursor))
    })

    http.get('/Workouts/mentor-dashboard/summary', signedIn, (c) => {
      const { categoryId, referenceDate } = readQuery(c, fields({ categoryId: uuid, referenceDate: day }))
      const { userId } = c.var.session
      const known = coachedBy(userId, categoryId)
      // Assignments are kept by sport but programs by group of sports, so the active programs need
      // the group of this sport.
      const groupId = sports.find(({ id }) => id === categoryId)?.group.id
      const today = sessionsOn(referenceDate, known)
      const tomorrow = sessionsOn(addDays(referenceDate, 1), known)
      // Assignments without an order drop out, because an empty list adds nothing in `flatMap`.
      const orders = known.flatMap(({ assignment }) => orderOf(frame, assignment, userId) ?? [])
      // Failed payments are counted among these open orders, so they are a part of
      // `awaitingPaymentOrders` and not an addition to it.
      const open = orders.filter(({ status }) => status === 'PendingPayment')
      return c.json({
        activeAthletes: [...relationshipsIn(state).values()].filter(
          (one) => one.mentorId === userId && one.categoryId === categoryId && one.endedAt === null,
        ).length,
        activeOnlyAssignments: known.filter(({ status }) => status === 'Active').length,
        activePrograms: [...programsIn(state).values()].filter(
          (one) =>
            one.ownerId === userId && one.groupId === groupId && one.status === 'Active' && !one.isArchived,
        ).length,
        expiringAssignments: endingSoon(referenceDate, known).length,
        todaySessions: today.length,
        todayCompleted: today.filter(isOver).length,
        tomorrowSessions: tomorrow.length,
        tomorrowCompleted: tomorrow.filter(isOver).length,
        awaitingPaymentOrders: open.length,
        failedPaymentOrders: open.filter(({ lastPaymentOutcome }) => lastPaymentOutcome === 'Failed').length,
      })
    })

    http.get('/Workouts/mentor-dashboard/activity', signedIn, (c) => {
      const { categoryId, referenceDate, kind, cursor } = readQuery(
        c,
        fields({
          categoryId: uuid,
          referenceDate: day,
          kind: oneOf('today', 'tomorrow', 'expiring'),
          ...behindCursor,
        }),
      )
      const known = coachedBy(c.var.session.userId, categoryId)
      // An ending assignment gets the same shape as a session, with null for the session fields
      // and its last day as the date. This function and the next run on demand, so the list that
      // was not asked for costs nothing.
      const ending = () =>
        endingSoon(referenceDate, known).map(({ assignment }) => ({
          id: assignment.id,
          assignmentId: assignment.id,
          athleteId: assignment.athleteId,
          programName: assignment.name,
          sessionId: null,
          sessionName: null,
          date: endDateOf(assignment),
          status: 'NotStarted',
        }))
      // Clients get the outcome as `status` here, and the status of the assignment is dropped.
      const trained = () =>
        sessionsOn(addDays(referenceDate, kind === 'today' ? 0 : 1), known).map(
          ({ outcome, assignmentStatus, ...session }) => ({ ...session, status: outcome }),
        )
      const all = kind === 'expiring' ? ending() : trained()
      // The total is that of the whole list, before it is cut into pages.
      return c.json({ ...pageBehind<(typeof all)[number]>(all, cursor), total: all.length })
    })
  },
}
