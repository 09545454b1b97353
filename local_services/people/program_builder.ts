/*
 * Builds a program from nested plain objects: a row joins a target and a load, groups hold rows,
 * sections hold groups, and sessions hold sections. Each container numbers the parts that it is
 * given, so their order in the source is their order in the program. Until `program` runs,
 * `movementId` holds the name of a movement; `program` numbers the sessions, adds the schedule and
 * replaces names by ids.
 */
import { FieldError } from '../frame/fields.ts'
import type { MovementLibrary } from '../services/fitness/movement_library.ts'
import { type GivenSession, rowsOf, type Schedule } from '../services/fitness/program_tree.ts'

// Builds programs in the way in which a coach would write them down:
//   session('پا', [section('اصلی', [group([row('اسکوات هالتر', reps(5), percent(80))], { rounds: 5, rest: 180 })])])

type GivenSection = GivenSession['sections'][number]
type GivenBlock = GivenSection['blocks'][number]
type GivenRow = GivenBlock['sets'][number]['rows'][number]

/**
 * Target and load are separate halves of a row, so that each kind of target can be combined with
 * each kind of load.
 */
type Target = Pick<GivenRow, 'targetType' | 'targetValue' | 'targetRepMin' | 'targetRepMax'>
type Load = Pick<GivenRow, 'loadType' | 'loadValue'>

const target = (targetType: GivenRow['targetType'], targetValue: number | null): Target => ({
  targetType,
  targetValue,
  targetRepMin: null,
  targetRepMax: null,
})

export const reps = (count: number) => target('reps', count)
export const seconds = (count: number) => target('time', count)
export const meters = (count: number) => target('distance', count)
export const asManyAsPossible = target('amrap', null)
/**
 * The range overrides the nulls that `target` sets, so it has to follow the spread: `between(8,
 * 12)` has the limits 8 and 12 and a `targetValue` of null.
 */
export const between = (targetRepMin: number, targetRepMax: number): Target => ({
  ...target('repRange', null),
  targetRepMin,
  targetRepMax,
})

export const kilograms = (loadValue: number): Load => ({ loadType: 'fixed', loadValue })
/** In percent of the athlete's one-rep maximum. */
export const percent = (loadValue: number): Load => ({ loadType: 'percentage1rm', loadValue })
export const ownWeight: Load = { loadType: 'bodyweight', loadValue: null }
const noLoad: Load = { loadType: 'none', loadValue: null }

/**
 * A part does not know its place until its container lists it, so the builders leave out the
 * index.
 */
type Given<T> = Omit<T, 'orderIndex'>

/**
 * Numbers parts from 0. Each part is copied, so the same row can stand twice in a group with
 * different indexes.
 */
const inOrder = <T>(parts: T[]) => parts.map((part, orderIndex) => ({ ...part, orderIndex }))

/**
 * `movement` is a name here, not an id. Target and load are spread into one flat row: `reps(5)`
 * with `percent(80)` gives `targetValue` 5 and `loadValue` 80. Without a load the type is 'none',
 * which differs from `ownWeight`.
 */
export const row = (
  movement: string,
  of: Target,
  load = noLoad,
  {
    rest = null,
    effort = null,
    notes = null,
  }: { rest?: number | null; effort?: number | null; notes?: string | null } = {},
): Given<GivenRow> => ({
  movementId: movement,
  ...of,
  ...load,
  targetRpe: effort,
  targetRir: null,
  restSeconds: rest,
  notes,
})

/** Rows that are trained in turn, `rounds` times. Rests are in seconds; `after` follows the last round. */
export const group = (
  rows: Given<GivenRow>[],
  {
    name = null,
    rounds = 1,
    rest = 0,
    after = rest,
  }: { name?: string | null; rounds?: number; rest?: number; after?: number } = {},
): Given<GivenBlock> => ({
  name,
  roundsCount: rounds,
  restAfterRoundSeconds: rest,
  restAfterGroupSeconds: after,
  sets: [{ orderIndex: 0, rows: inOrder(rows) }],
})

export const section = (name: string, blocks: Given<GivenBlock>[], rest = 0): Given<GivenSection> => ({
  name,
  restAfterSectionSeconds: rest,
  blocks: inOrder(blocks),
})

interface Days {
  /** For weekly programs; 1 is Sunday. */
  dayOfWeek?: number | null
  /** The week of the cycle, from 0. */
  weekOffset?: number
}

/**
 * The schedule type belongs to the whole program, which copies it into each session.
 */
type PlannedSession = Omit<GivenSession, 'orderIndex' | 'scheduleType'>

export const session = (
  name: string,
  sections: Given<GivenSection>[],
  { dayOfWeek = null, weekOffset = 0 }: Days = {},
): PlannedSession => ({ name, dayOfWeek, weekOffset, intervalDays: null, sections: inOrder(sections) })

/**
 * Spread first, so that each schedule only sets its own number and the others stay null.
 */
const never = { intervalDays: null, repeatWeeks: null, rotationCount: null }

export const flexible: Schedule = { ...never, scheduleType: 'Flexible' }
export const weekly = (repeatWeeks: number): Schedule => ({ ...never, scheduleType: 'Weekly', repeatWeeks })
export const rotating = (rotationCount: number): Schedule => ({
  ...never,
  scheduleType: 'Rotating',
  rotationCount,
})

/** Returns the program as a client would send it, with the ids of the library's movements instead of their names. */
export function program(
  library: MovementLibrary,
  {
    schedule,
    sessions: planned,
    ...about
  }: {
    name: string
    description: string
    schedule: Schedule
    sessions: PlannedSession[]
  },
) {
  const ids = new Map(library.movements.map(({ id, name }) => [name, id]))
  const { scheduleType } = schedule
  const sessions: GivenSession[] = inOrder(planned).map((one) => ({ ...one, scheduleType }))
  // The ids are written into the rows themselves, so `rowsOf` has to yield the objects inside
  // `sessions`, not copies.
  for (const one of rowsOf(sessions)) {
    const id = ids.get(one.movementId)
    // A misspelt name stops the building here instead of reaching the services as an id.
    if (id === undefined) throw new FieldError(`No movement is called ${one.movementId}`)
    one.movementId = id
  }
  return { ...about, ...schedule, sessions }
}
