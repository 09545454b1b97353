import {
  day,
  FieldError,
  fields,
  oneOf,
  optional,
  text,
  textOf,
  truth,
  uuid,
  wholeOf,
} from '../../frame/fields.ts'
import { once } from '../../frame/once.ts'
import { found, Refusal } from '../../frame/refusal.ts'
import { readBody, readQuery, type Service } from '../../frame/service.ts'
import { sports } from '../../people/sports.ts'
import { roles } from '../workspace/memberships.ts'
import { checkMembership, enterSport } from './access.ts'
import {
  type Assignment,
  assign,
  assignmentFor,
  assignmentsIn,
  endDateOf,
  isDeleted,
  isPaid,
  isSelfAssigned,
  mayTrain,
  personalReasonOf,
  statusOf,
  strengthOf,
} from './assignment.ts'
import { addDays, dayAt, daysBetween } from './calendar.ts'
import { tellOfProgram } from './news.ts'
import { behindCursor, pageBehind } from './pages.ts'
import { programsIn, withMovements } from './program.ts'
import { progressOf } from './progress.ts'
import { isCoached } from './relationship.ts'

export const prices = { commissionRatePercent: 10, minimumPaidAmount: 50_000, maximumAmount: 50_000_000 }

const past = ['Completed', 'Cancelled', 'Expired', 'Refunded']

/** The programs that coaches assign to athletes, with their progress. */
export const assignments: Service = {
  path: '/fitness/api/v1',
  start(http, frame) {
    const { state, signedIn, now } = frame
    const all = assignmentsIn(state)
    const today = () => dayAt(now())

    const seenBy = (userId: string, id: string | undefined) => assignmentFor(state, userId, id)

    const summary = (assignment: Assignment, userId: string) => {
      const { runs } = progressOf(state, assignment)
      const archivedAt = assignment.archivedAt[userId]
      return {
        id: assignment.id,
        athleteId: assignment.athleteId,
        categoryId: assignment.categoryId,
        name: assignment.name,
        status: statusOf(frame, assignment),
        startDate: assignment.startDate,
        endDate: endDateOf(assignment),
        isSelfAssigned: isSelfAssigned(assignment),
        coachAccountDeleted: isDeleted(frame, assignment.coachId),
        athleteAccountDeleted: isDeleted(frame, assignment.athleteId),
        isArchived: archivedAt !== undefined,
        archivedAtUtc: archivedAt === undefined ? null : new Date(archivedAt).toISOString(),
        completedSessionCount: runs.filter(({ status }) => status === 'Completed').length,
        executionCount: runs.length,
      }
    }

    const whole = (assignment: Assignment, userId: string) => {
      const { isArchived, archivedAtUtc, completedSessionCount, executionCount, ...shown } = summary(
        assignment,
        userId,
      )
      const { cancellation, coachId, scheduleType, intervalDays, repeatWeeks, rotationCount } = assignment
      const personalReason = personalReasonOf(frame, assignment)
      const { runs } = progressOf(state, assignment)
      // The sessions of an unpaid program are hidden, so that nobody can train by them or copy them.
      const sessions = isPaid(frame, assignment) ? assignment.sessions : []
      const timesOf = (id: string) => runs.filter((run) => run.assignedWorkoutSessionId === id).length
      return {
        ...shown,
        coachId,
        canExecute: mayTrain(frame, assignment, userId),
        canManage: userId === coachId,
        supervisionStatus: personalReason === null ? 'Supervised' : 'Personal',
        supervisionEndReason: personalReason,
        supervisionEndsAtUtc: shown.endDate && `${addDays(shown.endDate, 1)}T00:00:00.000Z`,
        canContinuePersonally: personalReason !== null && !shown.athleteAccountDeleted,
        scheduleType,
        intervalDays,
        repeatWeeks,
        rotationCount,
        cancellationReason: cancellation?.reason ?? null,
        cancelledByUserId: cancellation?.userId ?? null,
        cancelledAtUtc: cancellation && new Date(cancellation.at).toISOString(),
        ...strengthOf(state, assignment),
        nextOrdinals: Object.fromEntries(sessions.map(({ id }) => [id, timesOf(id) + 1])),
        sessions: withMovements(state, sessions),
      }
    }

    http.get('/Workouts/pricing', signedIn, (c) => c.json(prices))

    http.get('/Workouts/assignments', signedIn, (c) => {
      const { athleteId, categoryId, status, cursor, ...query } = readQuery(
        c,
        fields({
          athleteId: optional(uuid),
          categoryId: uuid,
          includeArchived: optional(oneOf('true')),
          includeHistory: optional(oneOf('true')),
          excludeSelfAssigned: optional(oneOf('true')),
          status: optional(text),
          page: oneOf('1'),
          ...behindCursor,
        }),
      )
      const { userId } = c.var.session
      enterSport(frame, userId, categoryId)
      const shown = [...all.values()]
        .filter(
          (one) =>
            one.categoryId === categoryId &&
            (one.coachId === userId || one.athleteId === userId) &&
            (athleteId === undefined || one.athleteId === athleteId) &&
            (!query.excludeSelfAssigned || !isSelfAssigned(one)),
        )
        .toSorted((one, other) => other.createdAt - one.createdAt)
        .map((one) => summary(one, userId))
        .filter(
          (one) =>
            (query.includeArchived || !one.isArchived) &&
            (status === undefined
              ? query.includeHistory || one.isArchived || !past.includes(one.status)
              : one.status.toLowerCase() === status.toLowerCase()),
        )
      return c.json(pageBehind(shown, cursor))
    })

    http.post('/Workouts/assignments', signedIn, (c) => {
      const { userId } = c.var.session
      const request = readBody(
        c,
        fields({
          programId: uuid,
          athleteId: uuid,
          categoryId: uuid,
          name: textOf(1, 50),
          startDate: day,
          endDate: optional(day),
          amount: wholeOf(0),
          priceConfirmed: oneOf(true),
          freeConfirmed: truth,
          idempotencyKey: uuid,
        }),
      )
      const answer = once({ state, userId, key: request.idempotencyKey, request }, () => {
        const { programId, athleteId, categoryId, name, startDate, endDate, amount } = request
        const program = found(programsIn(state).get(programId))
        if (program.ownerId !== userId) throw new Refusal('errors.forbidden', 403)
        if (program.status !== 'Active' || program.isArchived) throw new Refusal('workout.program.not_active')
        const sport = sports.find(({ id }) => id === categoryId)
        if (sport?.group.id !== program.groupId) throw new Refusal('workspace.invalid_group')
        checkMembership(frame, userId, categoryId, roles.mentor)
        const isOwn = athleteId === userId
        if (isOwn) checkMembership(frame, userId, categoryId, roles.member)
        if (!isOwn && !isCoached(state, { mentorId: userId, studentId: athleteId, categoryId })) {
          throw new Refusal('errors.forbidden', 403)
        }
        // Yesterday is allowed, because it may still be today in the client's time zone.
        if (daysBetween(startDate, today()) > 1) throw new FieldError('startDate must not be in the past')
        if ((endDate !== undefined) !== (program.scheduleType === 'Flexible')) {
          throw new FieldError('endDate must be there for flexible programs, and for no others')
        }
        if (endDate !== undefined && endDate < startDate) throw new FieldError('endDate is before startDate')
        if (request.freeConfirmed !== (amount === 0))
          throw new FieldError('freeConfirmed does not fit amount')
        const { minimumPaidAmount, maximumAmount } = prices
        if (amount > 0 && (isOwn || amount < minimumPaidAmount || amount > maximumAmount)) {
          throw new FieldError('amount is outside the prices')
        }
        const terms = { athleteId, categoryId, name, amount, startDate }
        const assignment = assign(program, { ...terms, chosenEndDate: endDate ?? null, createdAt: now() })
        all.set(assignment.id, assignment)
        tellOfProgram(frame, assignment)
        return assignment.id
      })
      return c.json(whole(seenBy(userId, answer), userId))
    })

    http.get('/Workouts/assignments/:assignmentId', signedIn, (c) => {
      const { userId } = c.var.session
      return c.json(whole(seenBy(userId, c.req.param('assignmentId')), userId))
    })

    http.get('/Workouts/assignments/:assignmentId/progress', signedIn, (c) => {
      const assignment = seenBy(c.var.session.userId, c.req.param('assignmentId'))
      const { runs, targets, open, isReached } = progressOf(state, assignment)
      const complete = runs.filter(({ status, isExtra }) => status === 'Completed' && !isExtra).length
      const ended = targets === null ? 0 : targets.length - open.length
      const next = open[0]
      const weeks = Math.floor(daysBetween(assignment.startDate, today()) / 7) + 1
      return c.json({
        assignmentId: assignment.id,
        totalSessions: targets?.length ?? assignment.sessions.length,
        completedSessions: complete,
        completionPercent: targets?.length ? (100 * complete) / targets.length : 0,
        nextSessionDate: next?.date ?? null,
        nextSessionId: next?.sessionId ?? null,
        nextSessionName: assignment.sessions.find(({ id }) => id === next?.sessionId)?.name ?? null,
        currentWeek: weeks < 1 ? null : Math.min(weeks, assignment.repeatWeeks ?? weeks),
        targetSessions: targets?.length ?? null,
        endedTargetSessions: ended,
        completeTargetSessions: targets === null ? 0 : complete,
        incompleteSessions: runs.filter(({ status }) => status === 'Incomplete').length,
        extraSessions: runs.filter(({ isExtra }) => isExtra).length,
        targetReached: isReached,
        suggestedEndDate: endDateOf(assignment),
      })
    })

    http.post('/Workouts/assignments/:assignmentId/:action', signedIn, (c) => {
      const { userId } = c.var.session
      const assignment = seenBy(userId, c.req.param('assignmentId'))
      const action = c.req.param('action')
      if (action === 'archive') assignment.archivedAt[userId] ??= now()
      else if (action === 'restore') delete assignment.archivedAt[userId]
      else if (action === 'cancel') {
        const { reason } = readQuery(c, fields({ reason: textOf(1, 1000) }))
        if (assignment.coachId !== userId) throw new Refusal('errors.forbidden', 403)
        if (!assignment.cancellation) {
          const status = statusOf(frame, assignment)
          if (status !== 'Active' && status !== 'Scheduled') throw new Refusal('errors.conflict', 409)
          assignment.cancellation = { reason, userId, at: now() }
        }
      } else throw new Refusal('workout.assignment.action_retired')
      return c.json(whole(assignment, userId))
    })
  },
}
