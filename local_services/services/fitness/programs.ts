import { randomUUID } from 'node:crypto'
import { day, digits, fields, oneOf, text, textOf, truth } from '../../frame/fields.ts'
import { Refusal } from '../../frame/refusal.ts'
import { readBody, readQuery, type Service } from '../../frame/service.ts'
import type { State } from '../../frame/state.ts'
import { assignmentsIn, statusOf } from './assignment.ts'
import { endOf, targetsOf } from './calendar.ts'
import { found, MovementLibrary, movementsIn } from './movement_library.ts'
import { behindCursor, numberedPage, pageBehind } from './pages.ts'
import {
  checkProgram,
  type GivenSession,
  identify,
  programFields,
  rowsOf,
  type Schedule,
  type Session,
} from './program_tree.ts'

export interface Program extends Schedule {
  id: string
  ownerId: string
  groupId: string
  name: string
  description: string | null
  status: 'Active' | 'Inactive'
  isArchived: boolean
  /** Rises with every change; whoever changes a program says which state of it they know. */
  version: number
  changedAt: number
  sessions: Session[]
}

type GivenProgram = Schedule & { name: string; description: string | null; sessions: GivenSession[] }

export const programsIn = (state: State) => state.table<Program>('programs')

/** Keeps a new program, as its coach's client has sent it. */
export function addProgram(
  state: State,
  now: number,
  { ownerId, groupId }: Pick<Program, 'ownerId' | 'groupId'>,
  given: GivenProgram,
): Program {
  const program: Program = {
    id: randomUUID(),
    ownerId,
    groupId,
    status: 'Active',
    isArchived: false,
    version: 1,
    changedAt: now,
    ...contentOf(state, ownerId, groupId, given),
  }
  programsIn(state).set(program.id, program)
  return program
}

/** The checked content of a program; its parts have new ids. */
function contentOf(state: State, ownerId: string, groupId: string, given: GivenProgram) {
  const { name, description, sessions, scheduleType, intervalDays, repeatWeeks, rotationCount } = given
  checkProgram(given)
  const library = new MovementLibrary(state, ownerId, groupId)
  const known = new Set(library.movements.map(({ id }) => id))
  if (!rowsOf(sessions).every(({ movementId }) => known.has(movementId))) {
    throw new Refusal('workout.movement.not_found')
  }
  const schedule = { scheduleType, intervalDays, repeatWeeks, rotationCount }
  return { name: name.trim(), description, ...schedule, sessions: identify(sessions) }
}

/** The sessions as clients see them: each row tells its movement's name and shows its pictures of today. */
export function withMovements(state: State, sessions: Session[]) {
  const movements = movementsIn(state)
  return sessions.map((session) => ({
    ...session,
    sections: session.sections.map((section) => ({
      ...section,
      blocks: section.blocks.map((block) => ({
        ...block,
        sets: block.sets.map((set) => ({
          ...set,
          rows: set.rows.map((row) => {
            const movement = movements.get(row.movementId)
            return {
              ...row,
              movementName: movement?.name ?? '',
              attachments: movement?.attachments ?? [],
            }
          }),
        })),
      })),
    })),
  }))
}

/** Coaches write programs, keep them in order and see who trains by them. */
export const programs: Service = {
  path: '/fitness/api/v1',
  start(http, frame) {
    const { state, signedIn, now } = frame
    const all = programsIn(state)

    const assignmentsOf = (program: Program) =>
      [...assignmentsIn(state).values()].filter(({ programId }) => programId === program.id)

    /** Lists come without the sessions, whose number is enough there. */
    const summary = (program: Program) => {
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
    const whole = (program: Program) => ({
      ...summary(program),
      sessions: withMovements(state, program.sessions),
    })

    const own = (userId: string, id: string | undefined): Program => {
      const program = found(all.get(id ?? ''))
      if (program.ownerId !== userId) throw new Refusal('errors.forbidden', 403)
      return program
    }

    /** The program, if the client knows its latest state. */
    const known = (userId: string, id: string | undefined, version: string): Program => {
      const program = own(userId, id)
      if (version !== String(program.version)) throw new Refusal('CONCURRENT_UPDATE', 409)
      return program
    }

    const checkUnlocked = (program: Program) => {
      if (assignmentsOf(program).length > 0) throw new Refusal('workout.program.locked_details')
    }

    const change = (program: Program, changes: Partial<Program>) => {
      Object.assign(program, changes, { version: program.version + 1, changedAt: now() })
      return whole(program)
    }

    const libraryOf = (ownerId: string, groupId: string): Program[] => {
      // Refuses what is no group.
      new MovementLibrary(state, ownerId, groupId)
      return [...all.values()]
        .filter((program) => program.ownerId === ownerId && program.groupId === groupId)
        .toSorted((one, other) => other.changedAt - one.changedAt)
    }

    http.get('/Workouts/programs', signedIn, (c) => {
      const { groupId, page } = readQuery(c, fields({ groupId: text, page: digits, pageSize: oneOf('100') }))
      return c.json(numberedPage(libraryOf(c.var.session.userId, groupId), page, 100).map(summary))
    })

    http.post('/Workouts/programs', signedIn, (c) => {
      const { groupId, ...given } = readBody(c, fields({ ...programFields, groupId: text }))
      return c.json(whole(addProgram(state, now(), { ownerId: c.var.session.userId, groupId }, given)))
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
      const shown = libraryOf(c.var.session.userId, groupId).filter(
        ({ name, status, isArchived }) =>
          String(isArchived) === archived &&
          (allPrograms === 'true' || status === 'Active') &&
          name.toLowerCase().includes(query.trim().toLowerCase()),
      )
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
      const content = contentOf(state, program.ownerId, program.groupId, given)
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
      return c.json(change(known(c.var.session.userId, c.req.param('programId'), version), { isArchived }))
    })

    http.post('/Workouts/programs/:programId/activate', signedIn, (c) =>
      c.json(change(own(c.var.session.userId, c.req.param('programId')), { status: 'Active' })),
    )

    http.post('/Workouts/programs/:programId/clone', signedIn, (c) => {
      const { ownerId, groupId, name, ...content } = own(c.var.session.userId, c.req.param('programId'))
      const copy = addProgram(
        state,
        now(),
        { ownerId, groupId },
        { ...content, name: `${name.slice(0, 46)} (۲)` },
      )
      copy.status = 'Inactive'
      return c.json(whole(copy))
    })

    http.delete('/Workouts/programs/:programId', signedIn, (c) => {
      const program = own(c.var.session.userId, c.req.param('programId'))
      checkUnlocked(program)
      all.delete(program.id)
      return c.body(null, 204)
    })

    http.get('/Workouts/programs/:programId/recipients', signedIn, (c) => {
      const { page, categoryId } = readQuery(c, fields({ page: digits, categoryId: text }))
      const program = own(c.var.session.userId, c.req.param('programId'))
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
      return c.json({
        targetSessions: targetsOf({ ...program, startDate })?.length ?? null,
        suggestedEndDate: endOf(program, startDate),
      })
    })
  },
}
