import { randomUUID } from 'node:crypto'
import { Refusal } from '../../frame/refusal.ts'
import type { State } from '../../frame/state.ts'
import { MovementLibrary, movementsIn } from './movement_library.ts'
import {
  checkProgram,
  type GivenSession,
  identify,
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
  /** Increases with every change. Clients send the version that they know, so as not to overwrite newer changes. */
  version: number
  changedAt: number
  sessions: Session[]
}

type GivenProgram = Schedule & { name: string; description: string | null; sessions: GivenSession[] }

export const programsIn = (state: State) => state.table<Program>('programs')

/** Stores a new program, given in the form that clients send. */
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

/** Checks the content of a program and returns it with new ids for all of its parts. */
export function contentOf(state: State, ownerId: string, groupId: string, given: GivenProgram) {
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

/** Returns the sessions as clients see them: each row has the current name and attachments of its movement. */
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
