/*
 * Serves the routes with which coaches list, write, change, copy and delete programs and see who
 * has received them. Access is checked in layers: own tests the owner, toChange adds the access to
 * the library, and known adds the version that the client has. Edits end in change, which writes
 * into the stored program and raises its version. As soon as a program has an assignment, its
 * content and name are fixed and it cannot be deleted, but it can still be archived, activated and
 * cloned.
 */
import { day, digits, fields, oneOf, text, textOf, truth } from '../../frame/fields.ts'
import { found, Refusal } from '../../frame/refusal.ts'
import { readBody, readQuery, type Service } from '../../frame/service.ts'
import { enterLibrary } from './access.ts'
import { assignmentsIn, statusOf } from './assignment.ts'
import { endOf, targetsOf } from './calendar.ts'
import { behindCursor, numberedPage, pageBehind } from './pages.ts'
import { addProgram, contentOf, type Program, programsIn, withMovements } from './program.ts'
import { programFields } from './program_tree.ts'

/** The programs that coaches write, and the athletes who have got them. */
export const programs: Service = {
  path: '/fitness/api/v1',
  start(http, frame) {
    const { state, signedIn, now } = frame
    const all = programsIn(state)

    // Finds assignments by a scan and takes them whatever their status, so even a cancelled one
    // counts and keeps the program locked.
    const assignmentsOf = (program: Program) =>
      [...assignmentsIn(state).values()].filter(({ programId }) => programId === program.id)

    /** Returns a program for lists, which show the number of its sessions, but not the sessions. */
    const summary = (program: Program) => {
      // Takes ownerId and changedAt out of the answer. The version goes out as a string, which is
      // the form that known compares with. isLocked uses the same condition as checkUnlocked, so
      // clients can tell beforehand which edits would be refused.
      const { ownerId, changedAt, sessions, version, ...shown } = program
      const assignmentCount = assignmentsOf(program).length
      return {
        ...shown,
        categoryId: program.groupId,
        description: program.description ?? '',
        version: String(version),
        weeklyDays: null,
        isLocked: assignmentCount > 0,
        assignmentCount,
        sessionCount: sessions.length,
        sessions: [],
      }
    }
    // The sessions must come after the summary, whose empty list they replace.
    const whole = (program: Program) => ({
      ...summary(program),
      sessions: withMovements(state, program.sessions),
    })

    // Enough for reading one program. A program of another coach is refused with 403.
    const own = (userId: string, id: string | undefined): Program => {
      const program = found(all.get(id ?? ''))
      if (program.ownerId !== userId) throw new Refusal('errors.forbidden', 403)
      return program
    }

    // For routes that write: the owner must also be admitted to the library of the program's group
    // at this moment. The last argument is true here and false for plain listing in libraryOf.
    const toChange = (userId: string, id: string | undefined): Program => {
      const program = own(userId, id)
      enterLibrary(frame, userId, program.groupId, true)
      return program
    }

    /** Returns the program, or refuses the request if the client does not know its latest version. */
    const known = (userId: string, id: string | undefined, version: string): Program => {
      const program = toChange(userId, id)
      // If two windows both show version 3 and the first one saves, the program has version 4. The
      // second still sends '3' and gets 409, so it cannot overwrite the newer content.
      if (version !== String(program.version)) throw new Refusal('CONCURRENT_UPDATE', 409)
      return program
    }

    const checkUnlocked = (program: Program) => {
      if (assignmentsOf(program).length > 0) throw new Refusal('workout.program.locked_details')
    }

    const change = (program: Program, changes: Partial<Program>) => {
      // Changes the stored object itself, so this has to come after all checks. The version and
      // the time are assigned last and win over values of the same name in the changes.
      Object.assign(program, changes, { version: program.version + 1, changedAt: now() })
      return whole(program)
    }

    // Sorted by the last change, so a program moves to the top when it is edited, renamed,
    // archived or activated.
    const libraryOf = (ownerId: string, groupId: string): Program[] => {
      enterLibrary(frame, ownerId, groupId, false)
      return [...all.values()]
        .filter((program) => program.ownerId === ownerId && program.groupId === groupId)
        .toSorted((one, other) => other.changedAt - one.changedAt)
    }

    http.get('/Workouts/programs', signedIn, (c) => {
      const { groupId, page } = readQuery(c, fields({ groupId: text, page: digits, pageSize: oneOf('100') }))
      // Includes inactive and archived programs. The answer is a bare array without a sign that
      // more pages follow.
      return c.json(numberedPage(libraryOf(c.var.session.userId, groupId), page, 100).map(summary))
    })

    http.post('/Workouts/programs', signedIn, (c) => {
      const { groupId, ...given } = readBody(c, fields({ ...programFields, groupId: text }))
      const ownerId = c.var.session.userId
      enterLibrary(frame, ownerId, groupId, true)
      return c.json(whole(addProgram(state, now(), { ownerId, groupId }, given)))
    })

    http.get('/Workouts/programs/assignable', signedIn, (c) => {
      const { groupId, allPrograms, archived, query, cursor } = readQuery(
        c,
        fields({
          groupId: text,
          ...behindCursor,
          allPrograms: oneOf('true', 'false'),
          archived: oneOf('true', 'false'),
          query: text,
        }),
      )
      // archived selects one of two separate lists: 'true' shows archived programs alone, 'false'
      // the others alone. Inactive programs appear if allPrograms is 'true'. The search ignores
      // case and spaces around the query.
      const shown = libraryOf(c.var.session.userId, groupId).filter(
        ({ name, status, isArchived }) =>
          String(isArchived) === archived &&
          (allPrograms === 'true' || status === 'Active') &&
          name.toLowerCase().includes(query.trim().toLowerCase()),
      )
      // Pages are cut before the summaries are made, so assignments are counted for at most 20
      // programs.
      const { items, ...rest } = pageBehind(shown, cursor)
      return c.json({ items: items.map(summary), ...rest })
    })

    http.get('/Workouts/programs/:programId', signedIn, (c) =>
      c.json(whole(own(c.var.session.userId, c.req.param('programId')))),
    )

    http.put('/Workouts/programs/:programId', signedIn, (c) => {
      const { version, ...given } = readBody(c, fields({ version: text, ...programFields }))
      const program = known(c.var.session.userId, c.req.param('programId'), version)
      checkUnlocked(program)
      // Runs after the checks of version and lock but before the change, so invalid content leaves
      // the stored program as it was. The sessions and all their parts get new ids, even those
      // that the client did not alter.
      const content = contentOf(state, program.ownerId, program.groupId, given)
      // Saving also activates a program that was inactive, such as a fresh clone.
      return c.json(change(program, { ...content, status: 'Active' }))
    })

    http.patch('/Workouts/programs/:programId/name', signedIn, (c) => {
      const { name, version } = readBody(c, fields({ name: textOf(1, 50), version: text }))
      const program = known(c.var.session.userId, c.req.param('programId'), version)
      checkUnlocked(program)
      return c.json(change(program, { name }))
    })

    http.patch('/Workouts/programs/:programId/archive', signedIn, (c) => {
      const { isArchived, version } = readBody(c, fields({ isArchived: truth, version: text }))
      // There is no check of the lock, because archiving leaves the content alone; programs that
      // athletes already have can be archived too.
      return c.json(change(known(c.var.session.userId, c.req.param('programId'), version), { isArchived }))
    })

    // Needs no version from the client, but raises it like any other change. A client that still
    // holds the previous version must reload before it can edit.
    http.post('/Workouts/programs/:programId/activate', signedIn, (c) =>
      c.json(change(toChange(c.var.session.userId, c.req.param('programId')), { status: 'Active' })),
    )

    http.post('/Workouts/programs/:programId/clone', signedIn, (c) => {
      const { ownerId, groupId, name, ...content } = toChange(c.var.session.userId, c.req.param('programId'))
      // The copy goes through the same checks as a new program, so cloning is refused if a
      // movement is no longer in the library. All parts get new ids. The name is cut to 46
      // characters because the suffix adds 4, which keeps to the limit of 50 for names.
      const copy = addProgram(
        state,
        now(),
        { ownerId, groupId },
        { ...content, name: `${name.slice(0, 46)} (۲)` },
      )
      // addProgram returns the object that it has stored as 'Active', so this line changes the
      // stored copy. It stays out of the assignable list, unless allPrograms is 'true', until it
      // is saved or activated.
      copy.status = 'Inactive'
      return c.json(whole(copy))
    })

    http.delete('/Workouts/programs/:programId', signedIn, (c) => {
      const program = toChange(c.var.session.userId, c.req.param('programId'))
      // Assignments refer to their program by id, so one that has any must not disappear.
      checkUnlocked(program)
      all.delete(program.id)
      return c.body(null, 204)
    })

    http.get('/Workouts/programs/:programId/recipients', signedIn, (c) => {
      const { page, categoryId } = readQuery(c, fields({ page: digits, categoryId: text }))
      const program = own(c.var.session.userId, c.req.param('programId'))
      // A program belongs to a group, but an assignment to a single sport, so the recipients are
      // narrowed to the sport asked for.
      const recipients = assignmentsOf(program)
        .filter((assignment) => assignment.categoryId === categoryId)
        .map((assignment) => ({
          assignmentId: assignment.id,
          athleteId: assignment.athleteId,
          status: statusOf(frame, assignment),
          amount: assignment.amount,
          isSelfAssigned: assignment.coachId === assignment.athleteId,
        }))
      return c.json(numberedPage(recipients, page, 50))
    })

    http.get('/Workouts/programs/:programId/assignment-schedule', signedIn, (c) => {
      const { startDate } = readQuery(c, fields({ startDate: day }))
      const program = own(c.var.session.userId, c.req.param('programId'))
      // A preview for a possible start date, in which nothing is stored. The number of sessions is
      // null if targetsOf gives no list for this schedule.
      return c.json({
        targetSessions: targetsOf({ ...program, startDate })?.length ?? null,
        suggestedEndDate: endOf(program, startDate),
      })
    })
  },
}
